#pragma once

#include <string>

#include "config/RowOf.h"
#include "server/features/grid/GridMode.h"

namespace qel {

/// One player's floor on the server: does what a batch of actions asks for, if it is possible.
///
///   server.handle(kSyncActions, [](Request request) {
///     MythMode mode(request.player);                      // a GridMode
///     return GridPlay(request.player, "myth", mode).act(request.params);
///   });
///
/// The floor is kept whole in the secret "<name>.floor", covered patches too: nothing is ever made again from a seed,
/// so a restart, new tables or a second device find it as it was. A client only ever gets record(true).
class GridPlay {
 public:
  GridPlay(PlayerData& player, std::string name, GridMode& mode);

  /// {actions: [{type, pos, params}], number} -> {res, d: {cells, ...}, display}. All of it happens or nothing does.
  ///
  /// The result of a fight is the last thing in its batch.
  ///
  /// `number` grows by one with each batch; the last one again gets its answer again, so a lost line never pays twice.
  Answer act(const Value& params);

  GridFloor& floor() { return _floor; }
  /// Everything goes on here, from now on.
  void enter(GridFloor floor);
  void leave();

  /// The screen shows it after the actions, in this order.
  void show(const char* effect, Value content = Value::map());
  const Value& shown() const { return _display; }

  /// What a screen needs that opens: {cells, status, fight, number}.
  ///   status  a sweep that waits for its answer: {pos: {xy}, index, fightInfo: {robotInfo}, result, reward}
  ///   fight   a battle that was begun and never ended: {pos, index, team}
  Value state() const;
  /// A battle that was begun and never ended is fought by the automatic, and counts.
  void endFight();
  /// For makers: the open fight counts as won, with nobody hurt, however it is reported.
  void grantVictory();
  /// The result of an open fight may still be on its way. It is waited for once: false when there is none, or when
  /// somebody has waited before.
  bool waitForResult();
  /// A sweep that waits for a word counts as it was.
  void settleSweep() {
    if (_status.isMap()) sweepConfirm(true);
  }
  void store();

 private:
  int perform(const Value& action);
  int act(GridCell& cell, const std::string& type, const Value& params);
  /// Whoever comes out because of a change is told of to the mode.
  void reveal(const std::function<void()>& change);
  int open(GridCell& cell);
  int pick(GridCell& cell);
  int active(GridCell& cell);
  int clear(GridCell& cell);
  int takeBox(GridCell& cell, int index);

  // --- events: panels and what follows from them
  int showPanel(GridCell& cell);
  /// What is for sale in a step "BUYBUFF".
  RowOf<"MythBuyBuff"> buyBuff(const Value& row) const;
  int choose(GridCell& cell, int option);
  int takeReward(GridCell& cell);
  void run(GridCell& cell, std::string step);
  bool step(GridCell& cell, RowOf<"MythMapEvent"> row);

  int costFailed(const Value& costs);

  // --- fights
  int fightInfo(GridCell& cell);
  int fightBegin(GridCell& cell, const Value& params);
  int fightFinish(const Value& params);
  int sweep(GridCell& cell, const Value& params);
  int sweepConfirm(bool accept);
  int fightAuto(GridCell& cell);
  Answer begin(GridCell& cell, int index, const Value& team);
  GridFight byAutomatic(const Value& fight);
  GridFight granted(const Value& fight);
  GridFight outcome(const BattleSimulator& battle) const;
  Value finish(const Value& fight, const GridFight& result, const Value& reward);

  PlayerData& _player;
  std::string _name;
  GridMode& _mode;
  GridFloor _floor;
  // The client needs all cells.
  bool _entered = false;
  // A fight has its result: nothing else happens in this batch.
  bool _decided = false;
  Value _fight, _status;
  Answer _refusal;
  Value _result = Value::map(), _display = Value::list();
  // The action under way did nothing: there was too little for its cost, or nobody needs what it brings.
  bool _inVain = false;
};

}  // namespace qel
