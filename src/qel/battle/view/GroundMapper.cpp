#include "qel/battle/view/GroundMapper.h"

#include <algorithm>

namespace qel {

namespace {

constexpr float kFarScale = 0.95f;
// Pixels that the far row stands nearer to the middle, so that nobody hides whoever is behind.
constexpr float kFarLean = 60;

}  // namespace

Vec2 GroundMapper::place(const BattlePosition& position) const {
  const bool six = _capacity == kBFCapacity6;
  const float step = six ? 0.55f : 0.45f, middle = six ? 0.05f : 0;
  const float out = middle + static_cast<float>(position.rank) * step;
  return {isLeft(position.side) ? -out : out, 1.5f - static_cast<float>(position.lane) * 0.5f};
}

Vec2 GroundMapper::view(Vec2 place) const {
  // A record may send somebody anywhere.
  constexpr float kFarthest = 10;
  place = {std::clamp(place.x, -kFarthest, kFarthest), std::clamp(place.y, -kFarthest, kFarthest)};
  const float lean = kFarLean * place.y * std::clamp(place.x / 0.4f, -1.0f, 1.0f);
  return {place.x * kWidth / 2 * (1 - (1 - kFarScale) * place.y) - lean, place.y * kDepth};
}

float GroundMapper::scaleAt(float viewY) const { return 1 - (1 - kFarScale) * std::clamp(viewY / kDepth, 0.0f, 1.0f); }

}  // namespace qel
