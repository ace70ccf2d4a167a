#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/develop/model/GrowthStep.h"

namespace qel {

/// A copy of the player's data in which steps can be tried out. All that a step changes elsewhere counts, too, such as
/// the collection. Making the copy is too slow for every frame.
class Trial {
 public:
  explicit Trial(World& now);
  World& world() { return _world; }

  void set(std::string_view path, Value value) { set({{std::string(path), std::move(value)}}); }
  /// Applies several changes at once, because after each call everything that depends on heroes is worked out anew.
  void set(const std::vector<std::pair<std::string, Value>>& changes);
  /// Pays for the step. False when it is refused or can't be paid.
  bool pay(const GrowthStep& step);

 private:
  World _world;
};

}  // namespace qel
