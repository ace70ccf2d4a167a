#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// Heroes who join whoever gets far enough in the campaign. Each waits until the player fetches them.
class HeroPresents {
 public:
  explicit HeroPresents(World& world) : _world(world) {}

  /// The next one that was not fetched yet; "" when all have come.
  std::string current() const;
  RowOf<"StageHeroPresent"> getConfig(std::string_view id) const;
  bool isReceived(std::string_view id) const;
  /// The player got far enough.
  bool isReached(std::string_view id) const;
  /// The hero can be fetched.
  bool hasRedPoint(std::string_view id) const;

 private:
  World& _world;
};

}  // namespace qel
