#pragma once

#include <array>
#include <cstddef>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel::art {

/// How a puppet stands: where it is moved to and the angle of each joint, in degrees, clockwise on the screen.
class Pose {
 public:
  // The most numbers that a pose has.
  static constexpr std::size_t kSize = 16;
  // The indexes of the place and of the whole figure's turn. The joints follow in the order of the art data.
  static constexpr std::size_t kX = 0, kY = 1, kRoot = 2;

  /// The index of a name ("x", "root", "armN") in a pose; kSize for unknown names.
  static std::size_t index(std::string_view name);

  float operator[](std::size_t index) const { return _values[index]; }
  float& operator[](std::size_t index) { return _values[index]; }

  /// Changes the entries that `changes` names.
  void change(const Value& changes);
  /// The pose on the way to `goal`, joint by joint. `share` may go beyond 1, for movements that swing over.
  Pose blended(const Pose& goal, float share) const;

 private:
  std::array<float, kSize> _values{};
};

/// A movement of a puppet as the art data describes it.
struct Movement {
  struct Step {
    Pose pose;
    // The names of eyes and mouth; empty for the hero's own.
    std::string_view eyes, mouth;
    float seconds = 0;
    float (*ease)(float) = nullptr;
    // What Figure::onCue() signals when the step has ended; empty for nothing.
    std::string_view cue;
  };
  std::vector<Step> steps;
  bool loops = false;
  float duration() const;
};

}  // namespace qel::art
