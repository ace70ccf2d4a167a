#pragma once

#include <vector>

#include "qel/battle/controller/BattleLogic.h"
#include "qel/battle/core/BattleSetup.h"

namespace qel {

class BattlePlayer;
class Unit;

/// Applies the end rules of a mode, in their order. The first rule that decides ends the battle.
class BattleReferee {
 public:
  BattleReferee(DualPlayerLogic& logic, const std::vector<VictoryRule>& rules);

  /// Each of these tells the referee what has happened, and returns true when a rule has ended the battle by that.
  bool timedOut() { return ask("TimeOut", "TIME_OUT"); }
  bool roundsLimited() { return ask("RoundsLimited", "ROUNDS_LIMITED"); }
  bool unitsDied(const std::vector<Unit*>& units);
  bool skillCardsChanged(const BattlePlayer& player);

 private:
  struct Rule {
    const VictoryRule* data;
    int deaths = 0;
  };
  bool ask(std::string_view type, const char* reason);
  bool decide(const VictoryRule& rule, const char* reason);
  /// The side that a judge of VictoryRule names, such as "SideA", "LargerTeam" or "!HealthierTeam"; 0 on a tie.
  int judgeBattleSide(std::string_view judge) const;
  int resultOf(const VictoryRule& rule) const;

  DualPlayerLogic& _logic;
  std::vector<Rule> _rules;
};

}  // namespace qel
