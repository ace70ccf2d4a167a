#pragma once

#include <string>
#include <utility>

#include "qel/base/Actor.h"
#include "qel/gameplay/battleguess/model/BattleGuessActivity.h"

namespace qel {

/// What all screens of the fights do with one of them.
class BattleGuessSystem : public Actor {
 public:
  explicit BattleGuessSystem(Client& client);
  /// Asks for the stake, unless the player has said something of that fight before.
  void choose(const BattleGuessActivity& activity, const BattleGuessRecord& battle, const BattleGuessPlayer& side);
  /// Shows a fight. The list of fights is open again afterwards.
  void watch(const std::string& activityId, const BattleGuessRecord& battle);
  /// Whether the main screen is to open that list. Once.
  bool takeEnterReport() { return std::exchange(_enterReport, false); }

 private:
  void enterBattle(const std::string& activityId, const std::string& sceneType, const Value& report);
  bool _enterReport = false;
};

}  // namespace qel
