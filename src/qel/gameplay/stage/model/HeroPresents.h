#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// Heroes that the player gets for progress in the campaign. Each one has to be claimed.
class HeroPresents {
 public:
  explicit HeroPresents(World& world) : _world(world) {}

  /// The id of the next hero that was not claimed yet; "" when there is none.
  std::string current() const;
  RowOf<"StageHeroPresent"> getConfig(std::string_view id) const;
  bool isReceived(std::string_view id) const;
  /// Whether the player has passed the point that the hero asks for.
  bool isReached(std::string_view id) const;
  /// Whether the hero can be claimed now.
  bool hasRedPoint(std::string_view id) const;

 private:
  World& _world;
};

}  // namespace qel
