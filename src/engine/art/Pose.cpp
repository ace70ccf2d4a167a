/*
 * Turns named entries of the art data into slots of a fixed array, and mixes or sums up what is
 * stored there.
 */
#include "engine/art/Pose.h"

#include "engine/art/Art.h"

namespace qel::art {

std::size_t Pose::index(std::string_view name) {
  if (name == "x") return kX;
  if (name == "y") return kY;
  if (name == "root") return kRoot;
  // Joints count from 3, so 13 of them fit; a name after the 13th gives 16, which change() skips
  // like an unknown one.
  std::size_t index = kRoot + 1;
  for (const auto& [joint, place] : data("figure")["joints"].members()) {
    if (joint == name) return index;
    if (++index == kSize) break;
  }
  return kSize;
}

void Pose::change(const Value& changes) {
  for (const auto& [name, value] : changes.members()) {
    if (const std::size_t at = index(name); at < kSize) _values[at] = static_cast<float>(value.number());
  }
}

Pose Pose::blended(const Pose& goal, float share) const {
  Pose between;
  for (std::size_t i = 0; i < kSize; ++i) between._values[i] = _values[i] + (goal._values[i] - _values[i]) * share;
  return between;
}

float Movement::duration() const {
  float seconds = 0;
  for (const Step& step : steps) seconds += step.seconds;
  return seconds;
}

}  // namespace qel::art
