#pragma once

#include <string>
#include <utility>

#include "qel/base/Actor.h"
#include "qel/gameplay/battleguess/model/BattleGuessActivity.h"

namespace qel {

/// What several screens do with one of the fights.
class BattleGuessSystem : public Actor {
 public:
  explicit BattleGuessSystem(Client& client);
  /// Asks how much to bet on `side`, unless the player has already bet on this fight.
  void choose(const BattleGuessActivity& activity, const BattleGuessRecord& battle, const BattleGuessPlayer& side);
  /// Shows the replay of a fight. Afterwards the list of fights opens again.
  void watch(const std::string& activityId, const BattleGuessRecord& battle);
  /// Whether the main screen has to open the list of fights. True only once after each replay.
  bool takeEnterReport() { return std::exchange(_enterReport, false); }

 private:
  void enterBattle(const std::string& activityId, const std::string& sceneType, const Value& report);
  // A replay runs or has ended, and takeEnterReport() has not been asked since.
  bool _enterReport = false;
};

}  // namespace qel
