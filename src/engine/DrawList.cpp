#include "engine/DrawList.h"

#include <algorithm>
#include <cmath>

namespace qel {
namespace {

std::uint32_t byteOf(float share) { return static_cast<std::uint32_t>(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f); }

/// Adding is normal blending of a colour that covers nothing, so glows don't interrupt a step.
std::uint32_t pack(float r, float g, float b, float a, Blend blend) {
  return byteOf(r * a) | byteOf(g * a) << 8 | byteOf(b * a) << 16 | (blend == Blend::Add ? 0 : byteOf(a) << 24);
}

bool fits(const Look& look) {
  const ColorTransform::Channels& m = look.colors.mults;
  return look.gray == 0 && look.colors.offsets == ColorTransform::Channels{} && m.x <= 1 && m.y <= 1 && m.z <= 1 &&
         m.w <= 1;
}

std::uint32_t pack(const Look& look) {
  const ColorTransform::Channels& m = look.colors.mults;
  if (m.x == 1 && m.y == 1 && m.z == 1 && m.w == 1) return look.blend == Blend::Add ? 0xFFFFFF : 0xFFFFFFFF;
  return pack(m.x, m.y, m.z, m.w, look.blend);
}

std::uint32_t pack(Color color, const Look& look, bool unusual) {
  if (unusual) return pack(color.r / 255, color.g / 255, color.b / 255, color.a / 255, look.blend);
  const ColorTransform::Channels& m = look.colors.mults;
  return pack(color.r / 255 * m.x, color.g / 255 * m.y, color.b / 255 * m.z, color.a / 255 * m.w, look.blend);
}

std::uint16_t texel(float pixels) { return static_cast<std::uint16_t>(std::clamp(pixels * 16, 0.0f, 65535.0f) + 0.5f); }

bool same(const Look& a, const Look& b) { return a.colors == b.colors && a.gray == b.gray && a.blend == b.blend; }

}  // namespace

void DrawList::begin(Size visible, int width, int height) {
  _scale = visible.height > 0 ? static_cast<float>(height) / visible.height : 1;
  _width = width;
  _height = height;
  _corners.clear();
  _steps.clear();
  _looks.clear();
  _clips.clear();
  _stepOpen = false;
}

void DrawList::newStep(int page, const Look& look) {
  Step step;
  step.page = page;
  step.blend = look.blend == Blend::Add ? Blend::Normal : look.blend;
  step.first = static_cast<std::uint32_t>(_corners.size() / 4);
  if (!fits(look)) {
    if (_looks.empty() || !same(_looks.back(), look)) _looks.push_back(look);
    step.look = static_cast<int>(_looks.size()) - 1;
  }
  _steps.push_back(step);
  _stepOpen = true;
}

DrawList::Corner* DrawList::add(std::size_t quads, int page, const Look& look) {
  const Blend blend = look.blend == Blend::Add ? Blend::Normal : look.blend;
  const bool goesOn =
      _stepOpen && _steps.back().page == page && _steps.back().blend == blend &&
      (_steps.back().look < 0 ? fits(look) : same(_looks[static_cast<std::size_t>(_steps.back().look)], look));
  if (!goesOn) newStep(page, look);
  _steps.back().count += static_cast<std::uint32_t>(quads);
  const std::size_t at = _corners.size();
  _corners.resize(at + quads * 4);
  return &_corners[at];
}

void DrawList::piece(const Texture::Spot& spot, const Rect& source, const Rect& area, const Transform& transform,
                     const Look& look, std::uint32_t color) {
  const float x = area.x * _scale, y = area.y * _scale, w = area.width * _scale, h = area.height * _scale;
  const float left = transform.a * x + transform.c * y + transform.tx * _scale;
  const float bottom = transform.b * x + transform.d * y + transform.ty * _scale;
  const float acrossX = transform.a * w, acrossY = transform.b * w, upX = transform.c * h, upY = transform.d * h;
  const std::uint16_t u0 = texel(static_cast<float>(spot.x) + source.x * spot.density);
  const std::uint16_t u1 = texel(static_cast<float>(spot.x) + (source.x + source.width) * spot.density);
  const std::uint16_t v0 = texel(static_cast<float>(spot.y) + source.y * spot.density);
  const std::uint16_t v1 = texel(static_cast<float>(spot.y) + (source.y + source.height) * spot.density);
  Corner* corner = add(1, spot.page, look);
  corner[0] = {left, bottom, u0, v1, color};
  corner[1] = {left + acrossX, bottom + acrossY, u1, v1, color};
  corner[2] = {left + acrossX + upX, bottom + acrossY + upY, u1, v0, color};
  corner[3] = {left + upX, bottom + upY, u0, v0, color};
}

void DrawList::picture(const Picture& picture, const Rect& area, const Transform& transform, const Look& look) {
  if (!picture.texture) return;
  const Texture::Spot& spot = _atlas->find(*picture.texture, _scale);
  if (_atlas->page(spot.page).shared) _sharedPage = spot.page;
  const std::uint32_t color = fits(look) ? pack(look) : look.blend == Blend::Add ? 0xFFFFFF : 0xFFFFFFFF;
  const Picture::Insets& in = picture.insets;
  const bool sliced = (in.left > 0 || in.right > 0 || in.top > 0 || in.bottom > 0) && area.size() != picture.size;
  if (!sliced) return piece(spot, picture.area, area, transform, look, color);

  // Where the area is too small for its borders, they shrink together.
  const float across = std::min(1.0f, area.width / std::max(in.left + in.right, 1e-3f));
  const float up = std::min(1.0f, area.height / std::max(in.top + in.bottom, 1e-3f));
  const float unitX = picture.area.width / picture.size.width, unitY = picture.area.height / picture.size.height;
  const float x[] = {area.x, area.x + in.left * across, area.right() - in.right * across, area.right()};
  const float y[] = {area.top(), area.top() - in.top * up, area.y + in.bottom * up, area.y};
  const float u[] = {picture.area.x, picture.area.x + in.left * unitX, picture.area.right() - in.right * unitX,
                     picture.area.right()};
  const float v[] = {picture.area.y, picture.area.y + in.top * unitY, picture.area.top() - in.bottom * unitY,
                     picture.area.top()};
  // The stretched parts begin and end in the middle of a pixel, so that no border colour runs into them.
  const float half = 0.5f / spot.density;
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column) {
      const Rect part{x[column], y[row + 1], x[column + 1] - x[column], y[row] - y[row + 1]};
      if (part.width <= 0 || part.height <= 0) continue;
      const float insetX = column == 1 ? std::min(half, (u[2] - u[1]) / 2) : 0,
                  insetY = row == 1 ? std::min(half, (v[2] - v[1]) / 2) : 0;
      const Rect source{u[column] + insetX, v[row] + insetY, u[column + 1] - u[column] - 2 * insetX,
                        v[row + 1] - v[row] - 2 * insetY};
      piece(spot, source, part, transform, look, color);
    }
}

void DrawList::mesh(const std::shared_ptr<Texture>& texture, const Vertex* vertices, std::size_t /*count*/,
                    const std::uint16_t* indexes, std::size_t indexCount, const Transform& transform,
                    const Look& look) {
  float x = Atlas::kWhite / 2, y = Atlas::kWhite / 2, density = 0;
  int page = _sharedPage;
  if (texture) {
    const Texture::Spot& spot = _atlas->find(*texture, _scale);
    x = static_cast<float>(spot.x);
    y = static_cast<float>(spot.y);
    density = spot.density;
    page = spot.page;
    if (_atlas->page(page).shared) _sharedPage = page;
  } else {
    page = _sharedPage = _atlas->whitePage(_sharedPage);
  }
  const bool unusual = !fits(look);
  const std::size_t triangles = indexCount / 3;
  Corner* corner = add(triangles, page, look);
  for (std::size_t i = 0; i < triangles * 3; ++i) {
    const Vertex& vertex = vertices[indexes[i]];
    const Vec2 at = transform(vertex.at) * _scale;
    *corner++ = {at.x, at.y, texel(x + vertex.texture.x * density), texel(y + vertex.texture.y * density),
                 pack(vertex.color, look, unusual)};
    if (i % 3 != 2) continue;
    *corner = corner[-1];  // a quad with two corners in one place
    ++corner;
  }
}

void DrawList::glyphs(const GlyphQuad* quads, std::size_t count, const Transform& transform, const Look& look) {
  const bool unusual = !fits(look);
  const GlyphQuad* last = nullptr;
  std::uint32_t top = 0, bottom = 0;
  for (const GlyphQuad* quad = quads; quad != quads + count; ++quad) {
    const Texture::Spot& spot = _atlas->find(*quad->texture, _scale);
    if (!last || last->top != quad->top || last->bottom != quad->bottom) {
      top = pack(quad->top, look, unusual);
      bottom = pack(quad->bottom, look, unusual);
      last = quad;
    }
    _sharedPage = spot.page;
    const Size size = quad->texture->size();
    piece(spot, {0, 0, size.width, size.height}, quad->area, transform, look, bottom);
    Corner* corner = &_corners[_corners.size() - 4];
    corner[2].color = corner[3].color = top;
  }
}

void DrawList::step(Step::Kind kind, bool inverted) {
  _steps.push_back({.kind = kind, .inverted = inverted});
  _stepOpen = false;
}

void DrawList::beginMask(bool inverted) { step(Step::Kind::BeginMask, inverted); }

void DrawList::useMask() { step(Step::Kind::UseMask); }

void DrawList::endMask() { step(Step::Kind::EndMask); }

void DrawList::pushClip(const Rect& area, const Transform& transform) {
  const Vec2 corners[] = {transform({area.x, area.y}), transform({area.right(), area.y}),
                          transform({area.x, area.top()}), transform({area.right(), area.top()})};
  Vec2 low = corners[0], high = corners[0];
  for (const Vec2 corner : corners) {
    low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
    high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
  }
  const auto pixel = [this](float design) { return static_cast<int>(std::lround(design * _scale)); };
  Area clipped{pixel(low.x), pixel(low.y), pixel(high.x), pixel(high.y)};
  const Area outer = _clips.empty() ? Area{0, 0, _width, _height} : _clips.back();
  clipped = {std::max(clipped.left, outer.left), std::max(clipped.bottom, outer.bottom),
             std::min(clipped.right, outer.right), std::min(clipped.top, outer.top)};
  _clips.push_back(clipped);
  clip();
}

void DrawList::popClip() {
  _clips.pop_back();
  clip();
}

void DrawList::clip() {
  const Area area = _clips.empty() ? Area{0, 0, _width, _height} : _clips.back();
  step(Step::Kind::Clip);
  Step& made = _steps.back();
  made.clip[0] = area.left;
  made.clip[1] = area.bottom;
  made.clip[2] = std::max(area.right - area.left, 0);
  made.clip[3] = std::max(area.top - area.bottom, 0);
}

}  // namespace qel
