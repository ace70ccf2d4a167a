#pragma once

#include "common/Value.h"

namespace qel {

/// One play of a game: its rules, without a screen. Each game adds what the player can do.
///
///   Hop hop(settings, seed);
///   hop.press();
///   hop.advance(0.4);
///   hop.letGo();
///
/// All random numbers come from the seed that the play is made with, so that a play that was cut off can be begun again
/// as it was.
class MiniGamePlay {
 public:
  virtual ~MiniGamePlay() = default;

  /// Lets time pass, in ticks of always the same length, so that a play ends alike however long the frames are.
  void advance(double seconds) {
    _pending += seconds;
    for (constexpr double kRounding = 1e-6; _pending + kRounding >= kTick && !_over; _pending -= kTick) tick();
  }
  /// The play was won or lost, or its time is over. Nothing moves any more.
  bool isOver() const { return _over; }

  virtual int getScore() const = 0;
  /// The report to the server: see protocol/minigame.h.
  virtual Value report() const = 0;

 protected:
  static constexpr double kTick = 1.0 / 60;
  /// Moves the game on by kTick seconds.
  virtual void tick() = 0;
  void end() { _over = true; }

 private:
  // Seconds that have passed since the last tick.
  double _pending = 0;
  bool _over = false;
};

}  // namespace qel
