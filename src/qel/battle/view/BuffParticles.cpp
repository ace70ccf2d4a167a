/*
 * Paints the particles that a fighter's buffs call for: a ring of stars, ice around the legs, or
 * scraps that rise or sink along the figure. show() reduces the signs to a list of kinds,
 * advance() moves one clock, and draw() goes through the list. No particle has a state of its own:
 * its place, size and turn follow from the clock and its index, so a new list doesn't make those
 * that go on jump.
 */
#include "qel/battle/view/BuffParticles.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/Canvas.h"
#include "engine/Pictures.h"
#include "engine/Renderer.h"

namespace qel {

namespace {

using Particles = BuffLook::Particles;

constexpr float kTurn = 2 * std::numbers::pi_v<float>;
// Stars are spread evenly over the circle, pieces evenly over time: each is a quarter of a pass
// ahead of the one before.
constexpr int kStars = 3, kPieces = 4;
// Pixels from the middle of a figure to its sides.
constexpr float kWide = 24;
constexpr Size kIce{74, 46};

/// Blocks of ice up to the knees.
Picture ice() {
  return Pictures::bake("battle/ice", kIce, [](float scale) {
    // The origin is the middle of the lower edge, and tops have negative y. Blocks have to stay
    // within 37 pixels to each side and 46 in height, or the picture cuts them off.
    Canvas canvas({-kIce.width / 2, -kIce.height, kIce.width, kIce.height}, scale);
    const auto block = [&](float x, float wide, float high, float lean) {
      const Outline shape{{{x - wide, 0, 3},
                           {x - wide * 0.8f + lean, -high * 0.7f, 2},
                           {x + lean, -high, 2},
                           {x + wide * 0.8f + lean, -high * 0.62f, 2},
                           {x + wide, 0, 3}},
                          {}};
      canvas.paper(shape, Color::hex(0xE6F7FF, 225), Color::hex(0x6FB4EE, 215), Color::hex(0xFFFFFF));
    };
    block(-20, 13, 26, -4);
    block(20, 13, 30, 4);
    // Comes last to lie over the inner edges of the other two: it covers -15 to 15, and they reach
    // in to -7 and 7.
    block(0, 15, 38, 1);
    return canvas.take();
  });
}

void drawPiece(const Picture& picture, Vec2 at, float size, float turn, Renderer& renderer, const Transform& world,
               const Look& look) {
  // One matrix turns the unit square about its middle and scales it to `size` pixels.
  const float x = std::cos(turn) * size, y = std::sin(turn) * size;
  renderer.picture(picture, {-0.5f, -0.5f, 1, 1}, world * Transform{x, y, -y, x, at.x, at.y}, look);
}

}  // namespace

BuffParticles::BuffParticles(float height) : _height(height) { setTouchable(false); }

void BuffParticles::show(const std::vector<BuffSign>& signs) {
  _shown.clear();
  // Signs with different icons may share a kind, as Burn and Fire_Yellow share embers. It is
  // listed once, or it would be drawn twice.
  for (const BuffSign& sign : signs)
    if (sign.look.particles != Particles::None && !has(sign.look.particles)) _shown.push_back(sign.look.particles);
}

bool BuffParticles::has(Particles particles) const { return std::ranges::find(_shown, particles) != _shown.end(); }

// Starts again after ten minutes, so that the float stays small enough to resolve single frames.
void BuffParticles::advance(float seconds) { _time = std::fmod(_time + seconds, 600.0f); }

void BuffParticles::draw(Renderer& renderer, const Transform& world, const Look& look) {
  for (const Particles particles : _shown) {
    if (particles == Particles::Stars) drawStars(renderer, world, look);
    if (particles == Particles::Ice)
      renderer.picture(ice(), {-kIce.width / 2, -5, kIce.width, kIce.height}, world, look);
    if (particles == Particles::Embers) drawDrifting("scrap_ember", 1, renderer, world, look);
    if (particles == Particles::Violet) drawDrifting("scrap_violet", 1, renderer, world, look);
    if (particles == Particles::Drops) drawDrifting("scrap_water", -1, renderer, world, look);
    if (particles == Particles::Shreds) drawDrifting("scrap_feathers", -1, renderer, world, look);
  }
}

void BuffParticles::drawStars(Renderer& renderer, const Transform& world, const Look& look) const {
  const Picture star = Pictures::icon("star", 24);
  for (int i = 0; i < kStars; ++i) {
    // Four radians a second, so a round takes about 1.6 seconds.
    const float angle = _time * 4 + kTurn * static_cast<float>(i) / kStars;
    // Stars behind the head are smaller.
    const float near = 0.5f - 0.5f * std::sin(angle);
    const Vec2 at{kWide * std::cos(angle), _height - 8 + 7 * std::sin(angle)};
    drawPiece(star, at, 11 + 6 * near, 0.3f * std::sin(angle * 2), renderer, world, look);
  }
}

/// Pieces that drift up (`way` 1) or down (-1) along the figure, one after the other, each from a place of its own.
void BuffParticles::drawDrifting(std::string_view scrap, float way, Renderer& renderer, const Transform& world,
                                 const Look& look) const {
  const Picture piece = Pictures::icon(scrap, 26);
  for (int i = 0; i < kPieces; ++i) {
    // Whole numbers count finished passes, the fraction is the way through the present one. After
    // 1 second piece 1 is at 1.05: its second pass, 5% done. A pass takes 1.25 seconds.
    const float run = _time * 0.8f + static_cast<float>(i) / kPieces;
    float round;
    const float share = std::modf(run, &round);
    // The first part changes only with `round`, so a piece keeps its column during a pass and gets
    // another for the next.
    const float x = kWide * std::sin(2.4f * static_cast<float>(i) + 1.7f * round) + 3 * std::sin(share * kTurn);
    const float y = _height * (way > 0 ? 0.1f + 0.8f * share : 0.75f - 0.7f * share);
    // The size is 0 at both ends of a pass and 17 halfway, which hides the jump to the next
    // column.
    drawPiece(piece, {x, y}, 17 * std::sin(share * kTurn / 2), 0.5f * std::sin(run * kTurn), renderer, world, look);
  }
}

}  // namespace qel
