#pragma once

#include <string>

#include "qel/base/Actor.h"

namespace qel {

/// Compares the player's team with another player's: the main teams, or those of the contest from which the card was
/// opened.
class CombatCompareSystem : public Actor {
 public:
  using Actor::Actor;
  /// `extra` has a themeId where a contest has several teams.
  void requestCombatCmpData(const std::string& type, const std::string& rid, const Value& extra = {});
};

}  // namespace qel
