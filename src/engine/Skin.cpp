/*
 * Turns the role words of a layout into text styles, and draws papers, pins and threads by
 * stretching and tinting a few white pictures. The brush methods get their picture from shape(),
 * which has it painted at its first use and keeps it. fill(), blur() and line() pass it on to
 * stretch(), which keeps the corners from being distorted, moves them a little by the brush's cut
 * and hands one mesh to the renderer; glow() makes its own mesh. What is drawn later lies on top,
 * so drawPin() and drawThreads() begin with the shadows.
 */
#include "engine/Skin.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <string>
#include <unordered_map>

#include "engine/Canvas.h"
#include "engine/LayoutKinds.h"
#include "engine/Pictures.h"
#include "engine/art/Icons.h"

namespace qel {

namespace Skin {

// The order of the checks decides, not the order of the words, because a later check overwrites an
// earlier one. "heading title" gets size 28, "title 30" keeps the title font at size 30, and "gold
// quiet" is gold.
TextStyle text(std::string_view words, Surface surface) {
  const LayoutWords has(words);
  const bool lit = surface == Surface::Lit;
  TextStyle style;
  style.size = 22;
  style.color = lit ? Color::hex(0x2E1840) : Color::hex(0xFFF4DE);
  if (has.has("title")) {
    style.font = Font::Title;
    style.size = 36;
  }
  if (has.has("heading")) {
    style.font = Font::Title;
    style.size = 28;
  }
  if (has.has("small")) style.size = 18;
  if (const int size = has.number()) style.size = static_cast<float>(size);
  if (has.has("number")) style.font = Font::Number;
  if (has.has("quiet")) style.color = lit ? Color::hex(0x6B4D63) : Color::hex(0xBDB4E6);
  if (has.has("gold")) style.color = lit ? Color::hex(0x9A4F12) : Color::hex(0xFFDD8C);
  if (has.has("good")) style.color = lit ? Color::hex(0x2C7A3C) : Color::hex(0x8DE59A);
  if (has.has("bad")) style.color = lit ? Color::hex(0xB3321F) : Color::hex(0xFF9A7E);
  // This comes after all colour roles: on lit paper cream replaces whatever colour they chose,
  // while on night paper their colour stays.
  if (has.has("outlined")) {
    style.color = lit ? Color::hex(0xFFF4DE) : style.color;
    style.outline = Color::hex(0x1A0E3A);
    style.outlineWidth = 5;
  }
  return style;
}

PaperTones quality(int quality) {
  // The tones are read once, because cells ask for them in every frame.
  static const auto kTones = [] {
    std::array<PaperTones, 6> tones;
    for (std::size_t i = 0; i < tones.size(); ++i) {
      const auto [top, bottom] = art::quality(static_cast<int>(i) + 1);
      tones[i] = {top, bottom};
    }
    return tones;
  }();
  return kTones[static_cast<std::size_t>(std::clamp(quality, 1, 6) - 1)];
}

// Parts of a pixel are dropped, so widths of 120.2 and 120.9 are cut alike. The sum may wrap round
// in 32 bits, and fmax() makes 0 of a NaN.
std::uint32_t cutOf(const std::string& name, float width) {
  // A wrong layout may bring any width, and not every number fits.
  return static_cast<std::uint32_t>(std::hash<std::string>{}(name)) +
         static_cast<std::uint32_t>(std::fmin(std::fmax(width, 0.0f), 1e6f));
}

Picture sign(std::string_view name, float height, Color color) {
  char key[80];
  std::snprintf(key, sizeof key, "sign/%.*s/%d/%02x%02x%02x", static_cast<int>(name.size()), name.data(),
                static_cast<int>(height), static_cast<int>(color.r), static_cast<int>(color.g),
                static_cast<int>(color.b));
  // The painter keeps its own copy of the name, because a view could dangle if the painter ran
  // after this call.
  return Pictures::bake(key, {height, height}, [name = std::string(name), height, color](float scale) {
    return art::paintSign(name, height, scale, color);
  });
}

}  // namespace Skin

namespace {

// Pixels between the corners of a shape, which are stretched.
constexpr float kMiddle = 4;

const Color kWhite{};

/// What shape() paints. A rectangle whose corners are as large as they can be is an Oval.
enum class Kind : std::uint8_t { Fill, Oval, Blur, Line, Glow };

/// A white rectangle with round corners, painted once for its radius and for `detail`: how far it is blurred, or how
/// wide its line is. Around it lies a margin in which its edge ends.
const Picture& shape(Kind kind, float radius, float detail, float margin, float corner) {
  static std::unordered_map<std::uint64_t, Picture> known;
  const auto tenths = [](float length) { return static_cast<std::uint64_t>(std::lround(length * 10)); };
  // Radius 12 and detail 1.5 become 120 and 15 in their own bits of the key, so lengths that round
  // to the same tenth share a picture. Margin and corner are left out because the callers derive
  // them from the other three; a caller that chose them freely would get a picture with other
  // measures.
  const std::uint64_t key = tenths(radius) << 32 | tenths(detail) << 8 | static_cast<std::uint64_t>(kind);
  const auto [found, isNew] = known.try_emplace(key);
  if (!isNew) return found->second;
  // A fill of radius 12 comes with corner 14 and margin 1: its side is 2 * 14 + 4 = 32, and the
  // picture measures 34. Ovals and glows are round throughout and have no middle to stretch.
  const float side = 2 * corner + (kind == Kind::Oval || kind == Kind::Glow ? 0 : kMiddle);
  const Size size{side + 2 * margin, side + 2 * margin};
  const auto paint = [=](float scale) {
    Canvas canvas({0, 0, size.width, size.height}, scale);
    const Rect inside{margin, margin, side, side};
    if (kind == Kind::Fill) canvas.fill(Outline::rectangle(inside, radius), kWhite);
    if (kind == Kind::Oval) canvas.fill(Outline::oval(inside.center(), corner, corner), kWhite);
    if (kind == Kind::Glow) canvas.glow(inside.center(), corner, corner, kWhite);
    if (kind == Kind::Blur) canvas.blur(Outline::rectangle(inside, radius), detail, kWhite);
    if (kind == Kind::Line) {
      // A stroke lies half on each side of its path. With width 4 and radius 10 the path runs 2
      // pixels further in with radius 8, so the outer edge of the line meets the edge of the
      // shape.
      const Rect path{inside.x + detail / 2, inside.y + detail / 2, side - detail, side - detail};
      canvas.stroke(Outline::rectangle(path, std::max(0.0f, radius - detail / 2)), detail, kWhite);
    }
    return canvas.take();
  };
  return found->second = Pictures::bake("paper " + std::to_string(key), size, paint);
}

}  // namespace

void PaperBrush::fill(const Rect& area, float radius, Color top, Color bottom) {
  const float half = std::min(area.width, area.height) / 2;
  // Radii beyond half the shorter side end here too. An area of 40 by 20 with radius 10 takes an
  // oval of 20 by 20, whose halves become the ends while its middle column is stretched between
  // them.
  if (radius >= half - 0.01f) return stretch(shape(Kind::Oval, half, 0, 1, half), 1, half, area, top, bottom);
  const float corner = radius + 2;
  stretch(shape(Kind::Fill, radius, 0, 1, corner), 1, corner, area, top, bottom);
}

void PaperBrush::blur(const Rect& area, float radius, float blur, Color color) {
  // The blur reaches outwards and inwards alike, so both the margin and the corner must hold it. A
  // blur of 4 reaches 7 pixels, and with radius 10 the corner is 17.
  const float reach = std::ceil(blur * 1.6f), corner = radius + reach;
  stretch(shape(Kind::Blur, radius, blur, reach, corner), reach, corner, area, color, color);
}

void PaperBrush::glow(Vec2 middle, float radius, Color color) {
  constexpr float kPainted = 48;
  // One picture of radius 48 serves lights of all sizes. As the mesh doesn't go through stretch(),
  // slant and wobble have no effect on it.
  const Picture& light = shape(Kind::Glow, kPainted, 0, 0, kPainted);
  const float side = 2 * kPainted;
  const Vertex corners[] = {{{middle.x - radius, middle.y - radius}, {0, side}, color},
                            {{middle.x + radius, middle.y - radius}, {side, side}, color},
                            {{middle.x - radius, middle.y + radius}, {0, 0}, color},
                            {{middle.x + radius, middle.y + radius}, {side, 0}, color}};
  constexpr std::uint16_t indexes[] = {0, 1, 2, 1, 3, 2};
  _renderer.mesh(light.texture, corners, indexes, _transform, _look);
}

void PaperBrush::line(const Rect& area, float radius, float width, Color color) {
  const float corner = radius + 2;
  stretch(shape(Kind::Line, radius, width, 1, corner), 1, corner, area, color, color);
}

void PaperBrush::stretch(const Picture& picture, float margin, float corner, const Rect& area, Color top,
                         Color bottom) {
  if (!picture || area.width <= 0 || area.height <= 0) return;
  // In an area too small for two corners they shrink until they meet. With corner 14 and a width
  // of 20 the factor is 10 / 14, so both end at 10, and the margin shrinks with them.
  const float squeeze = std::min({1.0f, area.width / 2 / corner, area.height / 2 / corner});
  const float outside = margin * squeeze, inside = corner * squeeze;
  const float xs[] = {-outside, inside, area.width - inside, area.width + outside};
  const float ys[] = {-outside, inside, area.height - inside, area.height + outside};
  const float edge = margin + corner, across = picture.size.width;
  // For margin 1, corner 14 and a picture of 34 the cuts are 0, 15, 19 and 34; only the 4 pixels
  // between 15 and 19 are stretched along the side.
  const float cuts[] = {0, edge, across - edge, across};

  // Each corner lies a little off, and all between follows, so that edges stay straight.
  const float wobble = std::min(_wobble, std::min(area.width, area.height) * 0.03f);
  const auto off = [&](unsigned index) {
    // The products wrap round in 32 bits. Bits 16 to 31 give 0 to 65535, which becomes -1 to 1
    // times the wobble, so the same cut and index give the same shift in every frame.
    const std::uint32_t mixed = (_cut + index * 0x9E3779B9u) * 0x85EBCA6Bu;
    return (static_cast<float>(mixed >> 16 & 0xFFFF) / 32767.5f - 1) * wobble;
  };
  const Vec2 corners[] = {{off(0), off(1)}, {off(2), off(3)}, {off(4) + _slant, off(5)}, {off(6) - _slant, off(7)}};

  Vertex vertices[16];
  for (int row = 0; row < 4; ++row) {
    // The grid reaches beyond the area by the margin. Clamped, the margin takes the colour and the
    // shift of the edge beside it.
    const float v = std::clamp(ys[row] / area.height, 0.0f, 1.0f);
    const Color color = bottom.mixed(top, v);
    for (int column = 0; column < 4; ++column) {
      const float u = std::clamp(xs[column] / area.width, 0.0f, 1.0f);
      const Vec2 shift =
          (corners[0] * (1 - u) + corners[1] * u) * (1 - v) + (corners[2] * (1 - u) + corners[3] * u) * v;
      // Rows count from the lower side of the area but from the upper side of the picture, so the
      // vertical cut is turned round.
      vertices[row * 4 + column] = {Vec2{area.x + xs[column], area.y + ys[row]} + shift,
                                    {picture.area.x + cuts[column], picture.area.y + across - cuts[row]},
                                    color};
    }
  }
  // Two triangles for each of the nine fields; a vertex has the index row * 4 + column.
  static constexpr std::uint16_t kIndexes[] = {0, 1, 4,  1, 5,  4,  1, 2,  5,  2,  6,  5,  2,  3,  6,  3,  7,  6,
                                               4, 5, 8,  5, 9,  8,  5, 6,  9,  6,  10, 9,  6,  7,  10, 7,  11, 10,
                                               8, 9, 12, 9, 13, 12, 9, 10, 13, 10, 14, 13, 10, 11, 14, 11, 15, 14};
  _renderer.mesh(picture.texture, vertices, kIndexes, _transform, _look);
}

void drawPin(Renderer& renderer, const Transform& world, const Look& look, Vec2 middle, float radius) {
  PaperBrush brush(renderer, world, look);
  const auto dot = [&](float radius, Vec2 off, Color color) {
    brush.fill({middle.x - radius + off.x, middle.y - radius + off.y, 2 * radius, 2 * radius}, radius, color);
  };
  // From the bottom to the top: shadow, rim, face and a spot of light. Each square is twice its
  // radius wide, so fill() takes the oval. The wobble stays small, at most 0.24 pixels for a face
  // of radius 4.
  dot(radius + 1.2f, {0, -1.6f}, Color::hex(0x2A1040, 110));
  dot(radius + 1, {}, Color::hex(0xB4611F));
  dot(radius, {0, 0.4f}, Color::hex(0xFFC24A));
  dot(radius * 0.4f, {-radius * 0.25f, radius * 0.35f}, Color::hex(0xFFF4DE));
}

void drawThreads(Renderer& renderer, const Transform& world, const Look& look, float left, float right, float from,
                 float length) {
  renderer.beginBehind();
  PaperBrush brush(renderer, world, look);
  for (const float x : {left, right}) {
    // The shadow covers x + 0.4 to x + 2.2 and the thread x - 0.9 to x + 0.9, so a strip of 1.3
    // pixels shows on the right. It must come before its thread, and both before endBehind().
    brush.fill({x + 0.4f, from, 1.8f, length}, 0.5f, Color::hex(0x0D0626, 80));
    brush.fill({x - 0.9f, from, 1.8f, length}, 0.5f, Color::hex(0xE0A670));
  }
  renderer.endBehind();
}

}  // namespace qel
