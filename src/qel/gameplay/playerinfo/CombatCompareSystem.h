#pragma once

#include <string>

#include "qel/base/Actor.h"

namespace qel {

/// Compares the player's team with somebody else's: the main ones, or those of the contest where it is asked.
class CombatCompareSystem : public Actor {
 public:
  using Actor::Actor;
  /// `extra` has a themeId where a contest has several teams.
  void requestCombatCmpData(const std::string& type, const std::string& rid, const Value& extra = {});
};

}  // namespace qel
