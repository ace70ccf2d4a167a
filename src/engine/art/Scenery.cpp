/*
 * Paints a place as a stack of sheets, back to front: sky, one sheet for each layer of land, then
 * a floor or a map's hills. The constructor resolves the place, its two hues and the standpoint,
 * and measures the sheets; paint() then renders each through paintSheet() and lays it at its own
 * corner. The order in which the constructor pushes sheets is therefore the order paintSheet()
 * counts on. Randomness comes from hashes of fixed names, so a place looks alike each time it is
 * painted. The free functions at the end paint the theatre's parts and need no Scenery.
 */
#include "engine/art/Scenery.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "engine/Design.h"

namespace qel::art {

namespace {

// The ends of the sky's gradient, measured from the horizon. The sky's sheet ends 40 below the
// horizon, so at size 1 only about half of the gradient shows: (420 + 40) / 900. The floor's
// gradient ends at kFloorBelow too.
constexpr float kSkyAbove = 420, kFloorBelow = 480;
constexpr float kMoonGlow = 160;
constexpr Color kNight = Color::hex(0x15113F);
constexpr Color kDark = Color::hex(0x070318);

const Value& places() { return data("places"); }

// These props are painted before the ground of their layer, cast no shadow and are hardly darkened
// by the night.
bool standsBehindLand(std::string_view prop) { return prop == "moon" || prop == "cloud"; }

/// Paints lanterns and the like, whose colours are the same in every place.
void paintParts(Canvas& canvas, const Value& parts) {
  for (const Value& part : parts.items()) {
    const Color ink = color(part["c"].view(), places()["colours"]);
    if (part.has("f")) {
      canvas.fill(Outline::read(part), ink);
    } else {
      canvas.paper(Outline::read(part), ink);
    }
  }
}

/// A soft shadow on what lies behind: the whole outline, three times, thinner and darker.
void throwShadow(Canvas& canvas, const Canvas::Shapes& shapes) {
  // The opacities are shares of 1, while withAlpha() gets them on a scale to 255: 0.07 becomes
  // about 18.
  for (const auto& [width, opacity] : {std::pair{26.0f, 0.07f}, {16.0f, 0.09f}, {8.0f, 0.13f}})
    canvas.silhouette(shapes, width / 2, kDark.withAlpha(opacity * 255));
}

void throwShadow(Canvas& canvas, const Outline& shape) {
  Canvas::Shapes shapes;
  canvas.gather(shapes, shape);
  throwShadow(canvas, shapes);
}

}  // namespace

// The result refers to a static table, so a Scenery can keep the reference for its whole life. A
// view that isn't in the table gets the standpoint of "battle".
const Scenery::Standpoint& Scenery::standpoint(std::string_view view) {
  static constexpr std::pair<std::string_view, Standpoint> kViews[] = {{"battle", {262, 1}},
                                                                       {"home", {400, 1.34f, 760, 1.85f, 26}},
                                                                       {"hero", {442, 1.34f, 940, 1.7f, 54}},
                                                                       {"dialogue", {440, 1.5f}},
                                                                       {"map", {226, 1}}};
  for (const auto& [name, known] : kViews)
    if (name == view) return known;
  return kViews[0].second;
}

Scenery::Scenery(std::string_view place, std::string_view view) : _standpoint(standpoint(view)), _hills(view == "map") {
  if (const Value* map = places()["maps"].find(place)) {
    // A map with a "way" borrows points, land and growing things from the map named there. Its
    // place still comes from its own entry, as the next line reads `map` and not `_map`.
    _map = map->has("way") ? &places()["maps"][(*map)["way"].view()] : map;
    place = (*map)["place"].view();
  }
  // An unknown place becomes one of the existing ones, always the same.
  const Value& all = places()["places"];
  _place = all.find(place);
  if (!_place) {
    std::vector<const Value*> known;
    for (const auto& [name, one] : all.members()) known.push_back(&one);
    // With no places at all, _place points to the empty collection. So it is never null, and the
    // remainder is never taken by zero.
    _place = known.empty() ? &all : known[hash(place) % known.size()];
  }
  _a = color((*_place)["hues"].at(0).view());
  _b = color((*_place)["hues"].at(1).view());

  // The sky reaches 40 below the horizon and each layer 16 below it, while the floor begins 16
  // above. The overlap leaves no gap between the sheets.
  _sheets.push_back(
      {-_standpoint.halfWidth, -_standpoint.horizon, 2 * _standpoint.halfWidth, _standpoint.horizon + 40});
  for (const Value& layer : (*_place)["layers"].items()) {
    // What rises above the screen is cut off here, so that no pixels are spent on it.
    const float top = std::max(topOf(layer), -_standpoint.horizon);
    _sheets.push_back({-_standpoint.halfWidth, top, 2 * _standpoint.halfWidth, 16 - top});
  }
  // The room above y = 0 holds the floor's shadow and its lit edge, which both lie above the floor
  // itself. Hills rise higher and need more.
  const float top = _hills ? -60.0f : -16.0f;
  _sheets.push_back(
      {-_standpoint.halfWidth, top, 2 * _standpoint.halfWidth, kDesign.height - _standpoint.horizon - top});
}

// A layer lists its tone, crest, y and height, and from index 4 on its props. A prop lists name,
// x, y, size, step and count. This method repeats the scaling of paintProp() and must change with
// it, or tops of props are cut off. Step and count don't matter here, because copies differ only
// in x.
float Scenery::topOf(const Value& layer) const {
  constexpr float kShadow = 15;
  float top = land(layer.at(1).view(), number(layer, 2), number(layer, 3, 1), 20).bounds().y * _standpoint.size;
  for (std::size_t i = 4; i < layer.size(); ++i) {
    const Value& prop = layer.at(i);
    const bool moon = prop.at(0).view() == "moon";
    const float size = number(prop, 3, 1) * (moon ? _standpoint.moon : 1);
    // The glow is divided by the size because it is multiplied by it again below. At a moon size
    // of 1.85 it is 86.5, which gives 160 again, as in paintProp().
    float above = moon ? -kMoonGlow / size : 0;
    for (const Value& part : places()["props"][prop.at(0).view()].items())
      above = std::min(above, Outline::read(part).bounds().y);
    top = std::min(top, (number(prop, 2) - (moon ? _standpoint.moonRise : 0) + above * size) * _standpoint.size);
  }
  return static_cast<float>(floorFixed(top - kShadow));
}

Color Scenery::atNight(Color color, float share) const { return color.mixed(kNight, share); }

std::pair<Color, Color> Scenery::sky() const {
  if ((*_place).has("indoor")) return {atNight(_a, 0.86f), atNight(_a, 0.5f)};
  // The second mix thins the first: of the 28 percent of _b, 0.28 * 0.86, or about 24 percent,
  // remain.
  return {Color::hex(0x120F3C), Color::hex(0x6B3A8A).mixed(_b, 0.28f).mixed(_a, 0.14f)};
}

Color Scenery::floorFoot() const { return Color::hex(0x1C1450); }

Color Scenery::ink(std::string_view name) const {
  if (name == "a") return _a;
  if (name == "b") return _b;
  // Marks are taken off from the end by recursion, so they act from left to right: "b-+" is b made
  // darker, then lighter. They can be repeated. A name starting with "#" goes to color()
  // unchanged.
  if (name.size() > 1 && name[0] != '#') {
    if (name.back() == '-') return ink(name.substr(0, name.size() - 1)).mixed(Color::hex(0x1E0F48), 0.28f);
    if (name.back() == '+') return ink(name.substr(0, name.size() - 1)).mixed(Color::hex(0xFFE7BE), 0.30f);
  }
  return color(name, places()["colours"]);
}

Bitmap Scenery::paintSheet(std::size_t sheet, float scale) const {
  Canvas canvas(_sheets[sheet], scale);
  const Value& layers = (*_place)["layers"];
  if (sheet == 0) {
    // With three layers, sheet 0 is the sky, sheets 1 to 3 are layers 0 to 2, and sheet 4 is the
    // floor.
    paintSky(canvas);
  } else if (sheet <= layers.size()) {
    paintLayer(canvas, layers.at(sheet - 1));
  } else if (_hills) {
    paintMap(canvas);
  } else {
    paintFloor(canvas);
  }
  return canvas.take();
}

Bitmap Scenery::paint(float scale) const {
  Canvas whole(area(), scale);
  for (std::size_t i = 0; i < _sheets.size(); ++i) whole.picture(paintSheet(i, scale), {_sheets[i].x, _sheets[i].y});
  return whole.take();
}

void Scenery::paintSky(Canvas& canvas) const {
  const Outline all = Outline::rectangle({-_standpoint.halfWidth - 8, -700, 2 * _standpoint.halfWidth + 16, 1400}, 0);
  const auto [top, foot] = sky();
  canvas.fill(all, top, foot, -kSkyAbove * _standpoint.size, kFloorBelow * _standpoint.size);
  if ((*_place).has("indoor")) return;
  constexpr int kStars = 40;
  for (int i = 0; i < kStars; ++i) {
    // Different bits of one hash give position, radius and opacity. The stars get x from -750 to
    // 749, y from -409 to -70, and an alpha from 90 to 189.
    const std::uint32_t chance = hash("star" + std::to_string(i));
    const float x = static_cast<float>(chance % 1500) - 750;
    const float y = -70 - static_cast<float>((chance >> 11) % 340);
    const float radius = 1.6f + static_cast<float>((chance >> 21) % 100) * 0.05f;
    // No star lies on the upper edge, because high screens draw that edge out to streaks.
    if (std::abs(y + _standpoint.horizon) < radius + 1) continue;
    canvas.fill(Outline::star({x, y}, 4, radius, radius * 0.28f, 0),
                Color::hex(0xFFF0C8, 90 + static_cast<float>((chance >> 25) % 100)));
  }
}

// Builds the ground by repeating a crest, whose first entry is its width and whose others are
// corners. `height` stretches only the corners, not y.
Outline Scenery::land(std::string_view crest, float y, float height, float foot) const {
  const Value& corners = places()["crests"][crest];
  // The lower limit keeps the loop moving: a width of 0 would never get to the right side.
  const float width = std::max(number(corners, 0, 400), 20.0f);
  Outline land;
  // Starts at a whole multiple of the width, so that a repeat begins at x = 0. With a half width
  // of 760 and a crest of 400, repeats begin at -800, -400, 0, 400 and 800.
  for (float x = -std::ceil(_standpoint.halfWidth / width) * width; x < _standpoint.halfWidth + width; x += width) {
    for (std::size_t i = 1; i < corners.size(); ++i) {
      const Value& corner = corners.at(i);
      land.corners.push_back({x + number(corner, 0), y + number(corner, 1) * height, number(corner, 2)});
    }
  }
  // The outline goes on down at the right end and back along the foot to the left. For layers the
  // foot is 20, below the sheet's end at 16, so it stays out of sight.
  land.corners.push_back({land.corners.back().x, foot, 0});
  land.corners.push_back({land.corners.front().x, foot, 0});
  return land;
}

void Scenery::paintLand(Canvas& canvas, const Outline& land, Color top, Color foot, Color edge) const {
  // The edge is a copy of the land showing above it. Dividing by the size makes the strip 1.8 wide
  // again after the enlargement.
  const float rise = 1.8f / _standpoint.size;
  canvas.fill(land.moved(0, -rise), edge);
  const Rect area = land.bounds();
  // The transform doesn't enlarge the gradient's ends, so they are multiplied here. Rect::top() is
  // the end with the larger y, which is the lower one on screen.
  canvas.fill(land, top, foot, area.y * _standpoint.size, area.top() * _standpoint.size);
}

// Replaces the canvas's transform and leaves the identity behind, so a caller must set its own
// again afterwards.
void Scenery::paintProp(Canvas& canvas, std::string_view name, Vec2 at, float size, float tone) const {
  if (name == "moon") {
    size *= _standpoint.moon;
    at.y -= _standpoint.moonRise;
  }
  const Transform place{_standpoint.size * size, 0, 0, _standpoint.size * size, at.x * _standpoint.size,
                        at.y * _standpoint.size};
  canvas.setTransform(place);
  if (name == "moon") canvas.glow({0, 0}, kMoonGlow / size, kMoonGlow / size, Color::hex(0xF58FA0, 0.42f * 255));
  for (const Value& part : places()["props"][name].items()) {
    const std::string_view written = part["c"].view();
    const bool glows = written == "glow";
    // The tone darkens common parts much more than glowing ones: a tone of 0.5 gives a night share
    // of 0.35 against 0.08.
    const float night = standsBehindLand(name) ? 0.04f : glows ? 0.16f * tone : 0.04f + 0.62f * tone;
    const Outline shape = Outline::read(part);
    const Color face = atNight(ink(written), night);
    if (glows) {
      const Rect area = shape.bounds();
      // Painted before the shape, so that only the ring of light around it is seen.
      canvas.glow(area.center(), area.width / 2 + 10, area.height / 2 + 10, Color::hex(0xFFB85A, 0.6f * 255));
    }
    if (part.has("f")) {
      canvas.fill(shape, face);
    } else {
      // The light is darkened by the same share as the face, or distant props would have edges as
      // bright as near ones.
      const Color light = atNight(Color::hex(0xFFEBC2), night);
      canvas.paper(shape, face.mixed(light, 0.08f), face.mixed(Color::hex(0x1A0D40), 0.2f),
                   face.mixed(light, glows ? 0.68f : 0.42f));
    }
  }
  canvas.setTransform({});
}

// The order matters: moon and clouds, then one shadow for ground and props together, then the
// ground, and the props on top. Shadows thus fall on the sky and on farther layers, not on this
// layer's own ground.
void Scenery::paintLayer(Canvas& canvas, const Value& layer) const {
  const float tone = number(layer, 0);
  const float y = number(layer, 2);
  const Transform enlarged{_standpoint.size, 0, 0, _standpoint.size, 0, 0};
  const Outline ground = land(layer.at(1).view(), y, number(layer, 3, 1), 20);

  const auto eachProp = [&](bool behind, const auto& paint) {
    for (std::size_t i = 4; i < layer.size(); ++i) {
      const Value& prop = layer.at(i);
      const std::string_view name = prop.at(0).view();
      if (standsBehindLand(name) != behind) continue;
      // A count of 0 still paints the prop once. With x = -300, a step of 150 and a count of 3,
      // copies stand at -300, -150 and 0.
      for (int n = 0; n < std::max(1, static_cast<int>(number(prop, 5, 1))); ++n) {
        paint(name, Vec2{number(prop, 1) + number(prop, 4) * static_cast<float>(n), number(prop, 2)},
              number(prop, 3, 1));
      }
    }
  };
  eachProp(true, [&](std::string_view name, Vec2 at, float size) { paintProp(canvas, name, at, size, tone); });

  Canvas::Shapes shapes;
  canvas.setTransform(enlarged);
  canvas.gather(shapes, ground);
  eachProp(false, [&](std::string_view name, Vec2 at, float size) {
    // The same placement as in paintProp(), so that a shadow fits its prop.
    canvas.setTransform(enlarged * Transform{size, 0, 0, size, at.x, at.y});
    for (const Value& part : places()["props"][name].items()) {
      if (!part.has("f")) canvas.gather(shapes, Outline::read(part));
    }
  });
  throwShadow(canvas, shapes);

  canvas.setTransform(enlarged);
  // A tone of 0.5 gives a share of 0.49 at the crest and 0.79 at the foot.
  const float night = 0.34f + 0.3f * tone;
  const Color top = atNight(_a, night);
  paintLand(canvas, ground, top, atNight(_a, std::min(1.0f, night + 0.3f)), top.mixed(Color::hex(0xFFDDA0), 0.42f));
  canvas.setTransform({});
  eachProp(false, [&](std::string_view name, Vec2 at, float size) { paintProp(canvas, name, at, size, tone); });
}

// No transform is set here, so lengths from the data are multiplied by the standpoint's size one
// by one.
void Scenery::paintFloor(Canvas& canvas) const {
  const float foot = canvas.area().top();
  const Outline floor =
      Outline::rectangle({-_standpoint.halfWidth - 8, 0, 2 * _standpoint.halfWidth + 16, foot + 8}, 0);
  const Color face = atNight(_a.mixed(Color::hex(0x5A4196), 0.2f), 0.28f);
  throwShadow(canvas, floor);
  canvas.fill(floor.moved(0, -1.8f), Color::hex(0xE9AE86));
  canvas.fill(floor, face, face.mixed(floorFoot(), 0.74f), 0, kFloorBelow);

  const Value& kind = places()["floors"][(*_place)["floor"].view()];
  const Color seam = Color::hex(0x1C1450, 0.42f * 255);
  // A distance of 0 means no rays; the condition also keeps the division and the loop below from
  // running with it.
  if (const float apart = static_cast<float>(kind["rays"].number()) * _standpoint.size; apart > 0) {
    // The rays spread as in perspective: one at x = 300 ends at x = 700, 400 further down. Drawn
    // on upwards, they would all meet 300 above the horizon.
    constexpr float kDepth = 400, kSpread = 7.0f / 3;
    for (float x = -static_cast<float>(floorFixed(_standpoint.halfWidth / apart)) * apart; x <= _standpoint.halfWidth;
         x += apart)
      canvas.line({{x, 0}, {x * kSpread, kDepth}}, 1.6f, seam);
  }
  for (const Value& row : kind["rows"].items()) {
    const float y = static_cast<float>(row.number()) * _standpoint.size;
    canvas.line({{-_standpoint.halfWidth, y}, {_standpoint.halfWidth, y}}, 1.6f, seam);
  }
  for (const Value& spot : kind["spots"].items()) {
    const float half = number(spot, 2) * _standpoint.size;
    // Spots are ovals only 13 percent as high as wide, as circles look on a floor seen from a low
    // angle.
    canvas.fill(
        Outline::oval({number(spot, 0) * _standpoint.size, number(spot, 1) * _standpoint.size}, half, half * 0.13f),
        face.mixed(Color::hex(0xFFE7BE), 0.2f).withAlpha(110));
  }
  canvas.glow({0, 128 * _standpoint.size}, 600, 170, color((*_place)["light"].view()).withAlpha(0.46f * 255));
}

void Scenery::paintMap(Canvas& canvas) const {
  struct Hill {
    float y, night;
  };
  // From far to near: each hill lies lower and is less dark than the one before, and throws its
  // shadow on it.
  constexpr Hill kHills[] = {{-2, 0.5f}, {86, 0.43f}, {178, 0.35f}, {286, 0.28f}};
  const std::string_view crest = _map && _map->contains("land") ? (*_map)["land"].view() : "rolling";
  for (const Hill& one : kHills) {
    const Outline hill = land(crest, one.y, 1, canvas.area().top() + 8);
    throwShadow(canvas, hill);
    const Color top = atNight(_a, one.night);
    paintLand(canvas, hill, top, atNight(_a, one.night + 0.2f), top.mixed(Color::hex(0xFFDDA0), 0.42f));
  }

  struct Thing {
    Vec2 at;
    std::string_view name;
    float size;
  };
  std::vector<Thing> things;
  std::vector<Vec2> taken;
  // Without a map this is an empty Value, which the reference keeps alive to the end of the
  // method.
  const Value& points = _map ? (*_map)["points"] : Value();
  for (const Value& point : points.items()) {
    taken.push_back({number(point, 0), number(point, 1)});
    things.push_back({taken.back() - Vec2{0, 30}, point.at(2).view(), 1});
  }
  // Trees and the like grow wherever the way leaves room.
  const Value& growing = _map && _map->contains("growing") ? (*_map)["growing"] : places()["growing"];
  for (int i = 0; i < 44 && !growing.empty(); ++i) {
    const std::uint32_t chance = hash("tree" + std::to_string(i));
    // The 44 candidates form a grid of 11 columns and 4 rows, each moved a little by its hash.
    // Number 13 is in column 2 and row 1: x from -435 to -346, y from 144 to 193.
    const Vec2 at{static_cast<float>(i % 11) * 130 - 650 + static_cast<float>(chance % 90) - 45,
                  static_cast<float>(i / 11) * 92 + 52 + static_cast<float>((chance >> 8) % 50)};
    // A point blocks a spot when it is less than 92 to the side, and less than 46 above or 110
    // below. For a spot at (0, 100), a point at (50, 200) blocks it, one at (50, 220) doesn't.
    const bool free = std::ranges::none_of(taken, [&](Vec2 other) {
      return std::abs(other.x - at.x) < 92 && other.y - at.y > -46 && other.y - at.y < 110;
    });
    // About one in five free spots stays empty, which hides the grid.
    if (free && (chance >> 16) % 5 != 0)
      things.push_back({at, growing.at((chance >> 20) % growing.size()).view(),
                        0.8f + static_cast<float>((chance >> 24) % 5) * 0.06f});
  }
  // What stands lower is nearer and must be painted later. At equal heights the points' props stay
  // before the growing things, since they were added first.
  std::ranges::stable_sort(things, [](const Thing& a, const Thing& b) { return a.at.y < b.at.y; });
  for (const Thing& thing : things) paintProp(canvas, thing.name, thing.at, thing.size, 0.16f);
}

// --- the theatre

Bitmap paintFold(float height, float scale) {
  Canvas canvas({0, 0, kFoldWidth + kFoldShadow, height}, scale);
  // The corners at -20 lie outside the canvas, so the left and upper edges are cut off straight
  // and show no outline.
  const Outline fold{{{-20, -20, 0}, {kFoldWidth, -20, 0}, {kFoldWidth, height - 16, 22}, {-20, height - 6, 0}}, {}};
  canvas.blur(fold.moved(5, 3), 14, Color::hex(0x140726, 235));
  canvas.fill(fold, Color::hex(0x571D4C), Color::hex(0x8E365E), 0, height);
  // The lit edge: the fold bends towards the lamp.
  const Outline edge{{{kFoldWidth - 1.6f, -20, 0},
                      {kFoldWidth, -20, 0},
                      {kFoldWidth, height - 22, 0},
                      {kFoldWidth - 1.6f, height - 20, 0}},
                     {}};
  canvas.fill(edge, Color::hex(0xFFB98A, 90), Color::hex(0xFFB98A, 170), 0, height);
  canvas.fill(Outline::rectangle({kFoldWidth - 12, -20, 10.4f, height - 2}, 0), Color::hex(0xFF9A8A, 14),
              Color::hex(0xFF9A8A, 26));
  return canvas.take();
}

Bitmap paintScallop(float height, float scale) {
  constexpr float kHang = 20;
  Canvas canvas({0, 0, kScallopWidth, height + 12}, scale);
  Outline cloth{{{-1, -20, 0}, {kScallopWidth + 1, -20, 0}, {kScallopWidth + 1, height - kHang, 0}}, {}};
  constexpr int kSteps = 24;
  for (int i = 0; i <= kSteps; ++i) {
    const float t = static_cast<float>(i) / kSteps;
    // The hem runs from right to left. 4t(1 - t) is 0 at both ends and 1 in the middle, so the
    // cloth hangs 20 lower there; at t = 0.25 it is about 16 lower. The exponent below 1 makes the
    // curve fuller.
    cloth.corners.push_back({kScallopWidth * (1 - t), height - kHang + kHang * std::pow(4 * t * (1 - t), 0.8f), 0});
  }
  cloth.corners.push_back({-1, height - kHang, 0});
  canvas.blur(cloth.moved(0, 6), 8, Color::hex(0x0D0626, 170));
  canvas.fill(cloth, Color::hex(0xFFB95E));
  // Raised by 2, so that the bright cloth beneath shows as a border along the hem.
  canvas.fill(cloth.moved(0, -2), Color::hex(0x4A1A4C), Color::hex(0x99355F), 0, height);
  canvas.line({{0.6f, -5}, {0.6f, height - kHang - 2}}, 1.6f, Color::hex(0x2B0E33, 190));
  return canvas.take();
}

Bitmap paintLantern(bool large, float scale) {
  Canvas canvas({-kLanternSize.width / 2, -6, kLanternSize.width, kLanternSize.height}, scale);
  paintParts(canvas, places()["lanterns"][large ? "large" : "small"]);
  return canvas.take();
}

Vec2 podiumBulb(int place) {
  // The angle falls from 2.72 to 0.42, which places the bulbs from left to right on the front half
  // of an oval. Number 0 is near (-155, 47), number 4 near (0, 71) and number 8 near (155, 47).
  const float angle = 2.72f - 2.3f * static_cast<float>(place) / (kPodiumBulbs - 1);
  return {170 * std::cos(angle), 31 + 40 * std::sin(angle)};
}

Bitmap paintPodium(float scale) {
  Canvas canvas({-kPodiumSize.width / 2, -52, kPodiumSize.width, kPodiumSize.height}, scale);
  // The top is painted last, as it covers the upper half of the side. The first oval, 1.5 higher,
  // remains visible only as a lit rim at the back.
  const auto disc = [&](float y, float rx, float ry, float thick, Color top, Color foot, Color side, Color sideFoot) {
    canvas.fill(Outline::oval({0, y - 1.5f}, rx, ry), Color::hex(0xFFB98A));
    canvas.fill(Outline::oval({0, y + thick}, rx, ry), side, sideFoot);
    canvas.fill(Outline::rectangle({-rx, y, 2 * rx, thick}, 0), side);
    canvas.fill(Outline::oval({0, y}, rx, ry), top, foot);
  };
  canvas.fill(Outline::oval({0, 42}, 188, 44), Color::hex(0x130A33, 170));
  // The lower disc comes first, because the upper one stands on it. Its front side spans y = 62 to
  // 84 in the middle, where the bulb at 71 sits.
  disc(20, 177, 42, 22, Color::hex(0x5A2C8C), Color::hex(0x4A2278), Color::hex(0x43206E), Color::hex(0x241052));
  disc(0, 155, 40, 14, Color::hex(0x6A3698), Color::hex(0x5C2E88), Color::hex(0x3F1F68), Color::hex(0x3A1B60));
  canvas.glow({0, 2}, 120, 32, Color::hex(0xFFA070, 120));
  canvas.stroke(Outline::oval({0, 0}, 124, 31), 1.8f, Color::hex(0xE9A95A));
  canvas.fill(Outline::oval({0, 6}, 74, 16), Color::hex(0x2A1238, 130));
  for (int i = 0; i < kPodiumBulbs; ++i) {
    const Vec2 at = podiumBulb(i);
    canvas.glow(at, 15, 15, Color::hex(0xFFB55A, 190));
    canvas.fill(Outline::oval(at, 5, 5), Color::hex(0xFFE9A8), Color::hex(0xFFC256));
  }
  return canvas.take();
}

}  // namespace qel::art
