#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "qel/battle/view/ServerFight.h"
#include "qel/gameplay/common/grid/EffectPlayback.h"
#include "qel/gameplay/common/grid/GridActions.h"

namespace qel {

/// Base of the systems for modes that are played on a map of cells. Sends what the player does there, shows the effects
/// that the server sends, and handles fights, also those that the player left before their end. GridPlay is its
/// counterpart on the server.
class GridRun : public GridActions {
 public:
  GridActions& actions() { return *this; }
  EffectPlayback& effects() { return _effects; }

  /// Loads the state of the run. `done` is called on success, even when there is no run.
  void requestEnter(std::function<void()> done = {});

 protected:
  struct Mode {
    // The screen with the map. Effects wait until it is on top.
    std::string_view view;
    // The name under which the device keeps a fight's result until the server has it.
    std::string keptResult;
    Service& service;
    // The numbers of the mode's requests.
    int enter, actions;
  };
  GridRun(Client& client, Mode mode);

  // --- what each mode has to implement
  /// Takes the complete state, as the request "enter" answers it, and passes the floor to takeFloor().
  virtual void takeState(const Value& state) = 0;
  /// Prepares the battle that the server has begun, and passes it to play().
  virtual void enterBattle(const Value& fight) = 0;
  /// Shows {result, reward} of a fight. Calls `leave` when the player has seen them.
  virtual void showResult(const Value& res, std::function<void()> leave) = 0;
  /// Whether a fighter who has just joined is in the team.
  virtual bool isInTeam(const std::string& /*fighter*/) { return false; }

  /// Takes the floor from the answer of "enter", and the fight that the player has not finished there.
  void takeFloor(const Value& state);
  /// Begins a fight against the enemies at `pos`. `index` chooses one of several parties; `begun` is called when the
  /// server lets the battle begin.
  void beginFight(GridPos pos, int index, const Value& team, std::function<void()> begun = {});
  /// The screen of a battle, by the rows of "BattleConfig" and "Background" that `stage` names.
  BattlePlay battleScreen(const Value& stage) const;
  /// Plays the battle on `screen`. `fight` is what the server answered when it let the fight begin.
  void play(BattlePlay screen, BattleSetup setup, const Value& fight);

 private:
  void sendActions(Value params, Service::Answered answered, Service::Failed failed) override;
  void showEffects(const Value& display) override { _effects.add(display); }
  void enterAgain() override { requestEnter(); }
  void offerUnfinishedFight() override;
  void sendResult(const Value& report, Service::Answered answered, Service::Failed failed);

  const Mode _mode;
  EffectPlayback _effects;
  ServerFight _fight;
  // The last fight that was begun, so that the player can go back to it: {pos, index, team}.
  Value _lastFight;
  // Whether the server has answered "enter" since the client started.
  bool _entered = false;
};

}  // namespace qel
