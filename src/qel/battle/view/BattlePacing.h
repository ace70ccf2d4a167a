#pragma once

#include <string>
#include <utility>

#include "qel/battle/view/BattleModel.h"

namespace qel {

class BattleSimulator;
class LessonModel;

/// Decides when a fight against the computer waits for a player who plays by hand: while a finger rests on a card or a
/// fighter, and right before the player's turn would end or the rival's begin, as long as something can be played. Time
/// that nobody can use goes by faster.
///
/// No frame of the battle passes while it waits, so the simulation doesn't notice. While skills run, frames have to
/// pass; therefore advance() asks the simulator to let the combo bar wait instead (BattleOp::kTakeTime).
class BattlePacing {
 public:
  struct Context {
    const BattleModel& battle;
    std::string player;
    BattleSimulator& simulator;
    const LessonModel& lesson;
  };
  explicit BattlePacing(Context context) : _context(std::move(context)) {}

  /// What the player is doing. Calls: a called hero comes when the combo is over, or seconds after the last hero. Busy:
  /// a tap is still to be carried out, or a lesson allows none. Read: a finger rests on a card or a fighter.
  enum class Hands : std::uint8_t { Free, Calls, Busy, Read };

  /// Every frame. While the battle is paused, the player can't notice that the energy is full.
  void advance(bool isPaused);
  bool waits(Hands hands) const;
  /// The player plays, not Auto.
  bool isByHand() const;
  /// The rival has nothing left to play in its turn, or a skill goes on though all whom it could hit have fallen.
  bool isTimeUnused() const;

  /// The player leaves the turn to the rival, though something could be played. played() takes that back.
  void pass() { _hasPassed = true; }
  void played() { _hasPassed = false; }
  bool hasPassed() const { return _hasPassed; }

  // Seconds of waiting after which the player may wonder why nothing happens.
  static constexpr double kWondersAfter = 2.5;

 private:
  const BattlePlayerModel& own() const { return *_context.battle.player(_context.player); }

  const Context _context;
  bool _hasPassed = false;
  // The player's energy is full.
  bool _isFull = false;
  // Battle time at which the energy was last not full, or the player couldn't notice it.
  double _fullSince = 0;
};

}  // namespace qel
