#include "engine/widgets/Sprite.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <typeinfo>

#include "engine/LayoutRules.h"
#include "engine/Pictures.h"
#include "engine/Renderer.h"

namespace qel {
namespace {

/// A picture that keeps its shape stands in the middle of its size, as large as it fits.
Rect shownArea(const Sprite& sprite) {
  const Size whole = sprite.size(), own = sprite.picture().size;
  const bool fits = sprite.layoutRules() && sprite.layoutRules()->keepsShape && own.width > 0 && own.height > 0;
  if (!fits) return {0, 0, whole.width, whole.height};
  const float scale = std::min(whole.width / own.width, whole.height / own.height);
  const Size shown{own.width * scale, own.height * scale};
  return {(whole.width - shown.width) / 2, (whole.height - shown.height) / 2, shown.width, shown.height};
}

}  // namespace

Sprite::Sprite(std::string_view name) { setPicture(name); }

void Sprite::setPicture(Picture picture) {
  const LayoutRules* rules = layoutRules();
  const bool keepsSize =
      rules ? sizeIsOwn() || (rules->width && rules->height) : size() != Size{} && size() != _picture.size;
  _picture = std::move(picture);
  if (!keepsSize) setLaidSize(_picture.size);
}

void Sprite::setPicture(std::string_view name) { setPicture(Pictures::get(name)); }

void Sprite::setFill(Fill fill, float share) {
  _fill = fill;
  _share = std::clamp(share, 0.0f, 1.0f);
  setOnlyPicture(nullptr);
}

void Sprite::draw(Renderer& renderer, const Transform& world, const Look& look) {
  const Rect area = shownArea(*this);
  if (_fill == Fill::Whole || _share >= 1) {
    // Derived classes may draw more than this.
    if (typeid(*this) == typeid(Sprite) && area.size() == size()) setOnlyPicture(&_picture);
    return renderer.picture(_picture, area, world, look);
  }
  if (_share <= 0 || !_picture) return;
  if (_fill == Fill::Radial) return drawSector(renderer, world, look);

  // A clip rather than a cut picture, so that the borders of a nine-slice keep their widths.
  Rect shown = area;
  if (_fill == Fill::FromLeft || _fill == Fill::FromRight) shown.width *= _share;
  if (_fill == Fill::FromBottom || _fill == Fill::FromTop) shown.height *= _share;
  if (_fill == Fill::FromRight) shown.x = area.right() - shown.width;
  if (_fill == Fill::FromTop) shown.y = area.top() - shown.height;
  renderer.pushClip(shown, world);
  renderer.picture(_picture, area, world, look);
  renderer.popClip();
}

void Sprite::drawSector(Renderer& renderer, const Transform& world, const Look& look) const {
  const Rect area = shownArea(*this), source = _picture.area;
  std::array<Vertex, 7> vertices;
  std::size_t count = 0;
  const auto add = [&](float x, float y) {  // from the middle, -1 to 1
    const float across = (x + 1) / 2, up = (y + 1) / 2;
    vertices[count++] = {{area.x + across * area.width, area.y + up * area.height},
                         {source.x + across * source.width, source.y + (1 - up) * source.height},
                         Color{}};
  };
  // Clockwise from the top; corners lie at an eighth, three eighths and so on.
  add(0, 0);
  add(0, 1);
  constexpr std::array<Vec2, 4> kCorners = {{{1, 1}, {1, -1}, {-1, -1}, {-1, 1}}};
  for (std::size_t corner = 0; corner < kCorners.size(); ++corner)
    if (_share > 0.125f + 0.25f * static_cast<float>(corner)) add(kCorners[corner].x, kCorners[corner].y);
  const float angle = _share * 2 * std::numbers::pi_v<float>;
  const float x = std::sin(angle), y = std::cos(angle), reach = std::max(std::abs(x), std::abs(y));
  add(x / reach, y / reach);
  std::array<std::uint16_t, 15> indexes;
  std::size_t used = 0;
  for (std::uint16_t i = 1; i + 1u < count; ++i)
    for (const std::uint16_t index : {std::uint16_t{0}, i, static_cast<std::uint16_t>(i + 1)}) indexes[used++] = index;
  renderer.mesh(_picture.texture, vertices.data(), count, indexes.data(), used, world, look);
}

std::unique_ptr<Node> Sprite::clone() const {
  auto copy = std::make_unique<Sprite>(_picture);
  copy->_fill = _fill;
  copy->_share = _share;
  copyTo(*copy);
  return copy;
}

}  // namespace qel
