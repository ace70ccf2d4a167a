#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "qel/battle/view/ServerFight.h"
#include "qel/gameplay/common/grid/EffectPlayback.h"
#include "qel/gameplay/common/grid/GridActions.h"

namespace qel {

/// A run on a map of patches, as all modes have it: what the player does there, what the server wants to show of it,
/// and the fights, also those that were left in the middle. The system of a mode derives from it, as its half on the
/// server does from GridMode.
class GridRun : public GridActions {
 public:
  GridActions& actions() { return *this; }
  EffectPlayback& effects() { return _effects; }

  /// Asks how the run stands. `done` runs on success, also when there is none.
  void requestEnter(std::function<void()> done = {});

 protected:
  struct Mode {
    // Effects wait until this screen is on top.
    std::string_view view;
    // The name of a fight's result that has not arrived yet.
    std::string keptResult;
    Service& service;
    // Its requests
    int enter, actions;
  };
  GridRun(Client& client, Mode mode);

  // --- what a mode brings, in the order in which a fight comes to it
  /// Everything anew, as "enter" answers it: hands the floor to takeFloor().
  virtual void take(const Value& state) = 0;
  /// The server has prepared a battle: what the mode makes of it goes to play().
  virtual void enterBattle(const Value& fight) = 0;
  /// {result, reward} of a fight; `leave` when it was seen.
  virtual void showResult(const Value& res, std::function<void()> leave) = 0;
  /// Of somebody who has just joined.
  virtual bool isInTeam(const std::string& /*fighter*/) { return false; }

  /// The floor as "enter" answers it, and the fight that was left there.
  void takeFloor(const Value& state);
  /// Against whoever stands there; `index` names one of several parties, `begun` runs when the server agrees.
  void beginFight(GridPos pos, int index, const Value& team, std::function<void()> begun = {});
  /// The stage, as rows of "BattleConfig" and "Background" want it.
  BattlePlay screen(const Value& stage) const;
  void play(BattlePlay screen, BattleSetup setup, const Value& fight);

 private:
  void sendActions(Value params, Service::Answered answered, Service::Failed failed) override;
  void show(const Value& display) override { _effects.add(display); }
  void enterAgain() override { requestEnter(); }
  void offerBrokenFight() override;
  void handIn(const Value& report, Service::Answered answered, Service::Failed failed);

  const Mode _mode;
  EffectPlayback _effects;
  ServerFight _fight;
  // {pos, index, team}
  Value _lastFight;
  bool _entered = false;
};

}  // namespace qel
