#pragma once

#include <string>

#include "config/RowOf.h"
#include "server/features/grid/GridMode.h"

namespace qel {

/// One player's floor on the server: does what a batch of actions asks for, if it is possible.
///
///   server.handle(kSyncActions, [](PlayerData& player, const Value& asked) {
///     TowerMode mode(player);  // a GridMode
///     return GridPlay(player, "tower", mode).act(asked);
///   });
///
/// The floor is kept whole in the secret "<name>.floor", covered cells too: nothing is ever made again from a seed, so
/// a restart, new tables or a second device find it as it was. A client only ever gets record(true), without what lies
/// under a cover.
class GridPlay {
 public:
  GridPlay(PlayerData& player, std::string name, GridMode& mode);

  /// {actions: [{type, pos, params}], number} -> {res, d: {cells, ...}, display}. All of it happens or nothing does.
  ///
  /// The result of a fight is the last thing in its batch.
  ///
  /// `number` grows by one with each batch. Repeating the last one gets the same answer, so nothing is paid twice.
  Answer act(const Value& params);

  GridFloor& floor() { return _floor; }
  /// Puts the player on this floor.
  void enter(GridFloor floor);
  void leave();

  /// Adds an effect that the screen shows after the actions, in the order of these calls.
  void show(const char* effect, Value content = Value::map());
  const Value& shown() const { return _display; }

  /// What a screen needs that opens: {cells, status, fight, number}.
  ///   status  a sweep that waits for its answer: {pos: {xy}, index, fightInfo: {robotInfo}, result, reward}
  ///   fight   a battle that was begun and never ended: {pos, index, team}
  Value state() const;
  /// Lets an open battle be fought automatically, and counts its result.
  void endFight();
  /// For debug commands: the open fight counts as won, with nobody hurt, whatever the client reports.
  void grantVictory();
  /// Whether the result of an open fight may still be on its way. True once for each fight; false when none is open.
  bool awaitResultOnce();
  /// Accepts the result of a sweep, if one waits for the player's answer.
  void acceptSweep() {
    if (_status.isMap()) sweepConfirm(true);
  }
  void store();

 private:
  int perform(const Value& action);
  int act(GridCell& cell, const std::string& type, const Value& params);
  /// Runs `change`, and tells the mode of all elements that come to light by it.
  void reveal(const std::function<void()>& change);
  int open(GridCell& cell);
  int pick(GridCell& cell);
  int activate(GridCell& cell);
  int clear(GridCell& cell);
  int takeBox(GridCell& cell, int index);

  // --- events: panels and what follows from them
  int showPanel(GridCell& cell);
  /// What is for sale in a step "BUYBUFF".
  RowOf<"MythBuyBuff"> buyBuff(const Value& row) const;
  int choose(GridCell& cell, int option);
  int takeReward(GridCell& cell);
  void runEvent(GridCell& cell, std::string runStep);
  bool runStep(GridCell& cell, RowOf<"MythMapEvent"> row);

  int costFailed(const Value& costs);

  // --- fights
  int fightInfo(GridCell& cell);
  int fightBegin(GridCell& cell, const Value& params);
  int fightFinish(const Value& params);
  int sweep(GridCell& cell, const Value& params);
  int sweepConfirm(bool accept);
  int fightAuto(GridCell& cell);
  Answer begin(GridCell& cell, int index, const Value& team);
  GridFight fightAutomatically(const Value& fight);
  GridFight grantedVictory(const Value& fight);
  GridFight outcome(const BattleSimulator& battle) const;
  Value finish(const Value& fight, const GridFight& result, const Value& reward);

  PlayerData& _player;
  std::string _name;
  GridMode& _mode;
  GridFloor _floor;
  // The player has entered a floor, so the client needs all its cells.
  bool _entered = false;
  // A fight has its result: nothing else happens in this batch.
  bool _isFightOver = false;
  // The open fight, and the sweep that waits for the player's answer; null when there is none.
  Value _fight, _status;
  Answer _refusal;
  Value _result = Value::map(), _display = Value::list();
  // The action under way did nothing: there was too little for its cost, or nobody needs what it brings.
  bool _hadNoEffect = false;
};

}  // namespace qel
