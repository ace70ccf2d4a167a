#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/develop/model/GrowthStep.h"

namespace qel {

/// The player as they would be after some steps that nobody else hears of: all that a step raises elsewhere, such as
/// the scrapbook, counts too. A whole world is made for it, so not for every frame.
class Trial {
 public:
  explicit Trial(World& now);
  World& world() { return _world; }

  void set(std::string_view path, Value value) { set({{std::string(path), std::move(value)}}); }
  /// A whole step at once: whatever looks at heroes looks at them all again after each change.
  void set(const std::vector<std::pair<std::string, Value>>& changes);
  bool pay(const GrowthStep& step);

 private:
  World _world;
};

}  // namespace qel
