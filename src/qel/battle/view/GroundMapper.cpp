#include "qel/battle/view/GroundMapper.h"

#include <algorithm>

namespace qel {

namespace {

// The scale of a figure at the far edge of the ground.
constexpr float kFarScale = 0.95f;
// Pixels that the far row stands nearer to the middle, so that nobody hides whoever is behind.
constexpr float kFarLean = 60;

}  // namespace

Vec2 GroundMapper::place(const BattlePosition& position) const {
  const bool six = _capacity == kBFCapacity6;
  const float rank = static_cast<float>(position.rank), y = 1.5f - static_cast<float>(position.lane) * 0.5f;
  // Between the sides, ranks count from the centre line towards side A.
  if (position.side == 0) return {(isLeft(kBattleSideA) ? -rank : rank) * (six ? 0.3f : 0.225f), y};
  const float out = six ? 0.05f + rank * 0.55f : rank * 0.45f;
  return {isLeft(position.side) ? -out : out, y};
}

Vec2 GroundMapper::view(Vec2 place) const {
  // A record may name any place, even one far from the screen.
  constexpr float kFarthest = 10;
  place = {std::clamp(place.x, -kFarthest, kFarthest), std::clamp(place.y, -kFarthest, kFarthest)};
  const float lean = kFarLean * place.y * std::clamp(place.x / 0.4f, -1.0f, 1.0f);
  return {place.x * kWidth / 2 * (1 - (1 - kFarScale) * place.y) - lean, place.y * kDepth};
}

float GroundMapper::scaleAt(float viewY) const { return 1 - (1 - kFarScale) * std::clamp(viewY / kDepth, 0.0f, 1.0f); }

}  // namespace qel
