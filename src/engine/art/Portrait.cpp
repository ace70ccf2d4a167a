#include "engine/art/Portrait.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <utility>
#include <vector>

#include "engine/art/Puppet.h"

namespace qel::art {

namespace {

// The middle of a face, from the joint of the head.
constexpr Vec2 kFace{3, -28};

/// Paints the layers of the head, upright, with the middle of the face at `face`.
void paintHeadAt(Canvas& canvas, const Puppet& puppet, Vec2 face, float size) {
  const std::size_t head = puppet.joint("head");
  const Transform place{size, 0, 0, size, face.x - kFace.x * size, face.y - kFace.y * size};
  std::vector<const Puppet::Layer*> layers;
  for (const Puppet::Layer& layer : puppet.layers()) {
    if (layer.joint == head && layer.part != Puppet::Layer::Part::Weapon) layers.push_back(&layer);
  }
  puppet.paintUnder(canvas, layers, place, size);
  for (const Puppet::Layer* layer : layers) puppet.paint(canvas, *layer, layer->pieces, place, size);
}

Rect headBounds(const Puppet& puppet) {
  const std::size_t head = puppet.joint("head");
  Rect all{kFace.x - 30, kFace.y - 30, 60, 60};
  for (const Puppet::Layer& layer : puppet.layers()) {
    if (layer.joint != head || layer.part == Puppet::Layer::Part::Weapon) continue;
    const Rect area = puppet.bounds(layer);
    const float left = std::min(all.x, area.x), top = std::min(all.y, area.y);
    all = {left, top, std::max(all.right(), area.right()) - left, std::max(all.top(), area.top()) - top};
  }
  return all;
}

Transform placedAt(Vec2 place, float degrees) {
  const float angle = degrees / 180 * std::numbers::pi_v<float>, c = std::cos(angle), s = std::sin(angle);
  return {c, s, -s, c, place.x, place.y};
}

/// Where a layer lies in the picture of a piece of equipment; nothing when the layer belongs to another piece.
std::optional<Transform> laidOut(const Puppet& puppet, const Puppet::Layer& layer, int piece) {
  using Part = Puppet::Layer::Part;
  // Long weapons lie across the picture, turned by so many degrees.
  constexpr float kAcross = 42, kLong = 1.4f;
  if (piece == 1) {
    const Rect area = puppet.bounds(layer);
    if (layer.part != Part::Weapon) return {};
    return placedAt({}, area.height > kLong * area.width ? kAcross : 0);
  }
  if (layer.part != Part::Body) return {};
  const Puppet::Joint& joint = puppet.joints()[layer.joint];
  if (piece == 2 && joint.name == "torso") return Transform{};
  if (piece == 2 && joint.name == "armN") return placedAt(joint.place, 24);
  if (piece == 2 && joint.name == "armF") return placedAt(joint.place, -24);
  if (piece == 4 && joint.name == "shinN") return placedAt({6, 5}, 0);
  if (piece == 4 && joint.name == "shinF") return placedAt({-9, -6}, 0);
  return {};
}

}  // namespace

Bitmap paintEquip(std::string_view id, int piece, float size, float scale) {
  const auto puppet = Puppet::of(id);
  std::vector<std::pair<const Puppet::Layer*, Transform>> parts;
  float left = 1e9f, top = 1e9f, right = -1e9f, bottom = -1e9f;
  bool onBack = piece == 2;
  for (const Puppet::Layer& layer : puppet->layers()) {
    // Layers below the far arm are a pack or a cape, and no part of the clothes.
    if (puppet->joints()[layer.joint].name == "armF") onBack = false;
    const std::optional<Transform> place = laidOut(*puppet, layer, piece);
    if (!place || onBack) continue;
    parts.emplace_back(&layer, *place);
    for (const Puppet::Piece& paper : layer.pieces) {
      const Rect area = paper.shape.bounds();
      for (const Vec2 corner :
           {Vec2{area.x, area.y}, {area.right(), area.y}, {area.x, area.top()}, {area.right(), area.top()}}) {
        const Vec2 at = (*place)(corner);
        left = std::min(left, at.x), right = std::max(right, at.x);
        top = std::min(top, at.y), bottom = std::max(bottom, at.y);
      }
    }
  }
  Canvas canvas({0, 0, size, size}, scale);
  if (parts.empty()) return canvas.take();
  const float fit = size * 0.92f / std::max(right - left, bottom - top);
  const Transform middle{fit, 0, 0, fit, size / 2 - fit * (left + right) / 2, size / 2 - fit * (top + bottom) / 2};
  for (const auto& [layer, place] : parts) puppet->paint(canvas, *layer, layer->pieces, middle * place, fit);
  return canvas.take();
}

Bitmap paintHead(std::string_view id, float size, float scale) {
  const auto puppet = Puppet::of(id);
  const Rect head = headBounds(*puppet);
  // A share of the size, left free for outline and shadow
  constexpr float kMargin = 0.05f;
  const float fit = size * (1 - 2 * kMargin) / std::max(head.width, head.height);
  Canvas canvas({0, 0, size, size}, scale);
  const Vec2 middle = head.center();
  paintHeadAt(canvas, *puppet, Vec2{size / 2, size / 2} + (kFace - middle) * fit, fit);
  return canvas.take();
}

Bitmap paintFigure(std::string_view id, std::string_view pose, Size size, float figureScale, float scale) {
  const auto puppet = Puppet::of(id);
  Canvas canvas({0, 0, size.width, size.height}, scale);
  puppet->paint(canvas, puppet->pose(pose), {size.width / 2, size.height - 5 * figureScale}, figureScale);
  return canvas.take();
}

Bitmap paintPortrait(std::string_view id, float diameter, Color ring, float scale) {
  const auto puppet = Puppet::of(id);
  const Rect area{0, 0, kPortraitWidth * diameter, kPortraitHeight * diameter};
  const float radius = diameter / 2;
  const Vec2 middle{area.width / 2, area.height - radius};
  const float rim = std::max(1.5f, diameter * 0.06f);

  Canvas canvas(area, scale);
  canvas.fill(Outline::oval(middle, radius, radius), ring.mixed(Color::hex(0xFFEBC2), 0.25f), ring);
  canvas.fill(Outline::oval(middle, radius - rim, radius - rim), Color::hex(0x1D194C), Color::hex(0x332D7C));

  Canvas head(area, scale);
  const Vec2 face = middle + Vec2{0, 0.07f * diameter};
  // A wide hat or a plume makes the head smaller, so that it doesn't end at the border.
  const Rect bounds = headBounds(*puppet);
  const float beside = std::max(kFace.x - bounds.x, bounds.right() - kFace.x), above = kFace.y - bounds.y;
  paintHeadAt(head, *puppet, face, std::min({diameter / 82, area.width / 2 / beside, face.y / above}));
  // Below the middle the round window cuts the head off, above it everything may stick out.
  Outline open{{{0, 0, 0}, {area.width, 0, 0}, {area.width, middle.y - 0.12f * diameter, 0}}, {}};
  constexpr int kSteps = 32;
  for (int i = 0; i <= kSteps; ++i) {
    const float angle = std::numbers::pi_v<float> * static_cast<float>(i) / kSteps;
    const float inner = radius - rim;
    open.corners.push_back({middle.x + inner * std::cos(angle), middle.y + inner * std::sin(angle), 0});
  }
  open.corners.push_back({0, middle.y - 0.12f * diameter, 0});
  head.clip(open);
  canvas.picture(head.take(), {0, 0});
  return canvas.take();
}

}  // namespace qel::art
