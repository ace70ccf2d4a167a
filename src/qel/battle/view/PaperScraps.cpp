/*
 * Simulates and draws short-lived scraps in a single node. burst() and splash() add them to one
 * shared list, update() moves them and removes those whose time is up, and draw() shows what is
 * left. Plain scraps go to the renderer together as one mesh, and those with a picture follow one
 * by one on top. Positive y points up, so gravity is subtracted.
 */
#include "qel/battle/view/PaperScraps.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string>

#include "engine/Pictures.h"
#include "engine/Renderer.h"

namespace qel {

namespace {

// How many scraps there can be at a time.
constexpr std::size_t kMost = 160;
// Gravity, in pixels a second for each second.
constexpr float kFall = 900;
// Seconds that a plain scrap lasts, and one with the skill's own shape.
constexpr float kLife = 0.7f, kShapeLife = 1.0f;
// Every third scrap has the skill's own shape.
constexpr int kShapeEvery = 3;

}  // namespace

SkillScraps scrapsOf(std::string_view effect) {
  static const std::map<std::string_view, std::uint32_t> kColors{
      {"foam", 0xD8FFF4},      {"notes", 0xFFB0C8}, {"clubs", 0xFF7A6A},   {"sparkle", 0xFFD6F0},
      {"feathers", 0xF4F8FF},  {"dust", 0xC9B49A},  {"crumbs", 0xE9B36A},  {"fizz", 0xFFA44A},
      {"cards", 0xBFD4FF},     {"water", 0x7FC4FF}, {"pins", 0xE6E0F0},    {"gloves", 0xC9A8FA},
      {"splinters", 0x9CCB7A}, {"ember", 0xFF7A3A}, {"parcels", 0xD9A066}, {"sparks", 0xFFF07A},
      {"coins", 0xFFC24A},     {"violet", 0xB978F5}};
  const auto found = kColors.find(effect);
  if (found == kColors.end()) return plainScraps(Color::hex(0xFFE0B0));
  // "foam" leads to the icon "scrap_foam". If the picture has no texture, burst() makes only plain
  // scraps of the colour.
  return {Color::hex(found->second), Pictures::icon("scrap_" + std::string(effect), 26)};
}

PaperScraps::PaperScraps() {
  setTouchable(false);
  needUpdates(true);
}

// A linear congruential generator that relies on unsigned overflow. The upper 24 bits fit a float
// exactly, so the result is at least 0 and always below 1. Every node starts from the same seed
// and repeats the same sequence.
float PaperScraps::chance() {
  _seed = _seed * 1664525u + 1013904223u;
  return static_cast<float>(_seed >> 8) / 16777216.0f;
}

// When the list is full, the rest of the new scraps are dropped and the old ones stay.
void PaperScraps::burst(Vec2 at, int count, const SkillScraps& scraps, float side, float force) {
  const float spread = side == 0 ? 1.4f : 0.3f;
  for (int i = 0; i < count && _scraps.size() < kMost; ++i) {
    Scrap scrap;
    scrap.at = at;
    // With a force of 300 and `side` 1 this gives about -15 to 375, so nearly all fly away from
    // the attacker. With `side` 0 it is -210 to 210.
    scrap.speed.x = side * force * (0.1f + chance()) + force * spread * (chance() - 0.5f);
    scrap.speed.y = force * (0.2f + 0.8f * chance());
    scrap.turn = 6.28f * chance();
    scrap.spin = 14 * (chance() - 0.5f);
    scrap.size = 3 + 4 * chance();
    scrap.left = kLife * (0.6f + 0.4f * chance());
    scrap.color = scraps.color.mixed(Color::hex(0xFFF6DF), 0.6f * chance());
    // Counting starts at 0, so even a burst of one scrap shows the shape, and one of 7 shows it
    // three times. The values set here replace those of a plain scrap: higher, slower in its spin,
    // larger and longer visible.
    if (scraps.shape.texture && i % kShapeEvery == 0) {
      scrap.shape = scraps.shape;
      scrap.speed.y += force * 0.3f;
      scrap.spin *= 0.5f;
      scrap.size = 9 + 5 * chance();
      scrap.left = kShapeLife * (0.7f + 0.3f * chance());
    }
    _scraps.push_back(std::move(scrap));
  }
}

void PaperScraps::splash(Vec2 at, int count, const Picture& thing) {
  // burst() only appends, so everything from this index on belongs to this splash. If the list was
  // full, there is nothing to change.
  const std::size_t first = _scraps.size();
  burst(at, std::min(count, 12), Color::hex(0xFFC24A), 0, 340);
  for (std::size_t i = first; i < _scraps.size(); ++i) {
    _scraps[i].shape = thing;
    _scraps[i].size = 13;
    _scraps[i].left = 1.2f;
  }
}

void PaperScraps::update(float seconds) {
  for (Scrap& scrap : _scraps) {
    scrap.left -= seconds;
    // The speed changes before the position. A scrap thrown up at 300 reaches its highest point
    // after a third of a second.
    scrap.speed.y -= kFall * seconds;
    scrap.at = scrap.at + scrap.speed * seconds;
    scrap.turn += scrap.spin * seconds;
  }
  // Removing them here keeps `left` above 0 for drawing, where the size is scaled by it.
  std::erase_if(_scraps, [](const Scrap& scrap) { return scrap.left <= 0; });
}

void PaperScraps::draw(Renderer& renderer, const Transform& world, const Look& look) {
  if (_scraps.empty()) return;
  drawPlainScraps(renderer, world, look);
  for (const Scrap& scrap : _scraps) {
    if (!scrap.shape.texture) continue;
    // Shrinks the scrap during its last 0.2 seconds, so that it doesn't vanish at once.
    const float size = scrap.size * std::min(1.0f, scrap.left * 5);
    const float x = std::cos(scrap.turn) * size, y = std::sin(scrap.turn) * size;
    // The matrix turns and scales in one step. The picture spans -1 to 1, so it appears twice
    // `size` wide. The scrap's own colour isn't used here.
    renderer.picture(scrap.shape, {-1, -1, 2, 2}, world * Transform{x, y, -y, x, scrap.at.x, scrap.at.y}, look);
  }
}

void PaperScraps::drawPlainScraps(Renderer& renderer, const Transform& world, const Look& look) const {
  std::vector<Vertex> corners;
  std::vector<std::uint16_t> indexes;
  corners.reserve(4 * _scraps.size());
  indexes.reserve(6 * _scraps.size());
  for (const Scrap& scrap : _scraps) {
    if (scrap.shape.texture) continue;
    // The scrap also turns in the air, so it looks narrow and wide by turns.
    const float size = scrap.size * std::min(1.0f, scrap.left * 6), wide = size * std::abs(std::cos(scrap.turn * 1.7f));
    // Both vectors reach from the centre to an edge: at size 5 a scrap is up to 10 pixels long and
    // 6 across.
    const Vec2 along{std::cos(scrap.turn) * wide, std::sin(scrap.turn) * wide};
    const Vec2 across{-std::sin(scrap.turn) * size * 0.6f, std::cos(scrap.turn) * size * 0.6f};
    // 16 bits are enough, because 160 scraps have at most 640 corners.
    const auto first = static_cast<std::uint16_t>(corners.size());
    for (const Vec2 at :
         {scrap.at - along - across, scrap.at + along - across, scrap.at + along + across, scrap.at - along + across})
      corners.push_back({at, {}, scrap.color});
    // Two triangles share the diagonal from corner 0 to 2. The second scrap starts at corner 4 and
    // gets 4, 5, 6 and 4, 6, 7.
    for (const int corner : {0, 1, 2, 0, 2, 3}) indexes.push_back(static_cast<std::uint16_t>(first + corner));
  }
  renderer.mesh(nullptr, corners, indexes, world, look);
}

}  // namespace qel
