#pragma once

#include <string>
#include <utility>

#include "qel/battle/view/BattleModel.h"

namespace qel {

class BattleSimulator;
class LessonModel;

/// Who waits for whom. Against the theatre nobody is hurried who plays by hand: everybody holds their pose while a
/// finger reads, and right before the player's turn would end, or the rival's begin, while something can be played.
/// Time that nobody can use goes by faster.
///
/// No frame of the battle passes meanwhile, so it knows nothing of all this. But while somebody strikes time has to go
/// on, and then the bar waits for them: that the battle is asked for.
class Patience {
 public:
  struct Table {
    const BattleModel& battle;
    std::string player;
    BattleSimulator& simulator;
    const LessonModel& lesson;
  };
  explicit Patience(Table table) : _table(std::move(table)) {}

  /// What the player's hands are at. Busy ones have tapped something that comes in a moment, or a lesson ties them.
  enum class Hands : std::uint8_t { Free, Busy, Read };

  /// Every frame. While somebody else speaks, nobody looks at their lantern.
  void advance(bool isPaused);
  bool waits(Hands hands) const;
  /// Somebody plays, and no computer does it for them.
  bool isByHand() const;
  /// The rival has nothing left to play in this turn, or a skill goes on though all it could hit have fallen.
  bool isTimeUnused() const;

  /// The player leaves the turn to the rival, though something could be played, and keeps it by playing after all.
  void pass() { _hasPassed = true; }
  void played() { _hasPassed = false; }
  bool hasPassed() const { return _hasPassed; }

  // Seconds after which whoever looks at the cards may wonder who waits for whom.
  static constexpr double kWonders = 2.5;

 private:
  const BattlePlayerModel& own() const { return *_table.battle.player(_table.player); }

  const Table _table;
  bool _hasPassed = false;
  // The lantern
  bool _isFull = false;
  // When the lantern was last not full, or nobody could look at it. In the battle's time, which higher speeds make pass
  // faster.
  double _fullSince = 0;
};

}  // namespace qel
