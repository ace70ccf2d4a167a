#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "qel/battle/view/ServerFight.h"
#include "qel/gameplay/common/grid/EffectPlayback.h"
#include "qel/gameplay/common/grid/GridActions.h"

namespace qel {

/// A run on a map of patches, as all modes have it: what the player does there, what the server wants to show of it,
/// and the fights, also those that were left in the middle. The system of a mode has one as a member.
class GridRun : public Actor {
 public:
  struct Mode {
    std::string_view view;   // effects wait until this screen is on top
    std::string keptResult;  // the name of a fight's result that has not arrived yet
    Service& service;
    int enter, actions;  // its requests
    /// Everything anew, as "enter" answers it.
    std::function<void(const Value& state)> take;
    /// Every answer to actions, once the floor has taken it.
    std::function<void(const Value& data)> answered;
    /// The server has prepared a battle.
    std::function<void(const Value& fight)> enterBattle;
    /// {result, reward} of a fight; `leave` when it was seen.
    std::function<void(const Value& res, std::function<void()> leave)> showResult;
    /// Of somebody who has just joined.
    std::function<bool(const std::string& fighter)> isInTeam = [](const std::string&) { return false; };
  };
  GridRun(Client& client, GridFloor& floor, Mode mode);

  GridActions& actions() { return _actions; }
  EffectPlayback& effects() { return _effects; }

  /// Asks how the run stands. `done` runs on success, also when there is none.
  void requestEnter(std::function<void()> done = {});
  /// The floor as "enter" answers it, and the fight that was left there.
  void takeFloor(const Value& state);

  /// Against whoever stands there; `index` names one of several parties, `begun` runs when the server agrees.
  void fight(GridPos pos, int index, const Value& team, std::function<void()> begun = {});
  /// {pos, index} of the last one.
  const Value& lastFight() const { return _lastFight; }
  /// The stage, as rows of "BattleConfig" and "Background" want it.
  BattlePlay screen(const Value& stage) const;
  void play(BattlePlay screen, BattleSetup setup, const Value& fight);

 private:
  void finishFight(const Value& report, Service::Answered answered, Service::Failed failed);
  void offerBrokenFight();

  const Mode _mode;
  EffectPlayback _effects;
  GridActions _actions;
  ServerFight _fight;
  Value _lastFight;
  bool _entered = false;
};

}  // namespace qel
