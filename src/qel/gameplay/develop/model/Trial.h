#pragma once

#include <string_view>

#include "legs/World.h"
#include "qel/gameplay/develop/model/GrowthStep.h"

namespace qel {

/// The player as they would be after some steps that nobody else hears of: all that a step raises elsewhere, such as
/// the scrapbook, counts too. A whole world is made for it, so not for every frame.
class Trial {
 public:
  explicit Trial(World& now);
  World& world() { return _world; }

  void set(std::string_view path, Value value);
  bool pay(const GrowthStep& step);

 private:
  World _world;
};

}  // namespace qel
