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
/// The secret "<name>.floor" stores the whole floor, with the elements of covered cells. It is never made again from a
/// seed, so it stays the same after a restart, with new tables and on a second device. The client gets only
/// record(true), which leaves out what covered cells hold.
class GridPlay {
 public:
  GridPlay(PlayerData& player, std::string name, GridMode& mode);

  /// Does a batch of actions: {actions: [{type, pos, params}], number} -> {res, d: {cells, ...}, display}. All of them
  /// happen, or none.
  ///
  /// No action may follow the result of a fight in the same batch.
  ///
  /// `number` grows by one with each batch. Repeating the last one gets the same answer, so nothing is paid twice.
  Answer act(const Value& params);

  GridFloor& floor() { return _floor; }
  /// Puts the player on this floor.
  void enter(GridFloor floor);
  /// Removes the floor when the run is over.
  void leave();

  /// Adds an effect for the screen to show after the actions. Effects are shown in the order of these calls.
  void show(const char* effect, Value content = Value::map());
  /// The effects that were added so far.
  const Value& shown() const { return _display; }

  /// What the client needs to show the floor: {cells, status, fight, number}.
  ///   status  a sweep to be confirmed: {pos: {xy}, index, fightInfo: {robotInfo}, result, reward}
  ///   fight   a fight that the player has not finished: {pos, index, team}
  Value state() const;
  /// Ends the open fight, if there is one: it is fought automatically, and its result counts.
  void endFight();
  /// For debug commands: the open fight will count as won with no hero hurt, whatever the client reports.
  void grantVictory();
  /// Whether the result of an open fight may still be on its way. True once for each fight; false when none is open.
  bool awaitResultOnce();
  /// Accepts the result of a sweep, if one waits for the player's answer.
  void acceptSweep() {
    if (_status.isMap()) sweepConfirm(true);
  }
  /// Stores the floor and the open fight in the player's data.
  void store();

 private:
  int perform(const Value& action);
  int act(GridCell& cell, const std::string& type, const Value& params);
  /// Runs `change`, then lets the mode decide what the elements of all newly opened cells offer.
  void reveal(const std::function<void()>& change);
  int open(GridCell& cell);
  int pick(GridCell& cell);
  int activate(GridCell& cell);
  int clear(GridCell& cell);
  int takeBox(GridCell& cell, int index);

  // --- events: panels and what follows from them
  int showPanel(GridCell& cell);
  /// What the player can buy in a step "BUYBUFF".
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
  // Whether this batch has put the player on another floor, so that the client needs all its cells.
  bool _entered = false;
  // Whether a fight has ended in this batch. Then no action may follow.
  bool _isFightOver = false;
  // The open fight, and the sweep that waits for the player's answer; null when there is none.
  Value _fight, _status;
  // The answer when an action of the batch is refused.
  Answer _refusal;
  // "res" and "display" of the answer.
  Value _result = Value::map(), _display = Value::list();
  // Whether the present action did nothing, because the player can't pay its price or no hero needs healing.
  bool _hadNoEffect = false;
};

}  // namespace qel
