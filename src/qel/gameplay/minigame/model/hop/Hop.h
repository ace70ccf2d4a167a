#pragma once

#include <vector>

#include "common/Random.h"
#include "qel/gameplay/minigame/model/MiniGamePlay.h"
#include "qel/gameplay/minigame/model/hop/MiniJumpPoint.h"

namespace qel {

/// The rules of Hop. The player presses a paper frog and lets go: the longer the press, the farther the frog jumps. It
/// has to land on the next roof, and Blot the cat follows.
///
/// Places are pixels to the right of the first roof's middle. Roofs count from 0, where the frog starts.
class Hop : public MiniGamePlay {
 public:
  struct Roof {
    double x = 0, width = 0;
    // Pixels that the roof is drawn higher. The rules ignore it.
    double rise = 0;
    // How many pixels the roof moves to each side, and where in that movement it began, in radians.
    double sway = 0, phase = 0;
    bool lit = false;
  };
  // kFalls: the frog has missed the roof. kFlees: the cat has caught up with it.
  enum class Frog { kSits, kPressed, kFlies, kFalls, kFlees };

  Hop(MiniJumpPoint settings, int seed);

  /// Presses the frog: its next jump grows until `letGo`. In the air the press only begins when the frog has landed.
  void press();
  /// The frog jumps as far as the press lets it.
  void letGo();
  /// Ends the press without a jump.
  void cancelPress();

  int getScore() const override { return _score; }
  Value report() const override;

  Frog frog() const { return _frog; }
  /// How much of a jump or a fall is over, from 0 to 1; 0 while the frog sits.
  double progress() const;
  /// Where the frog sits, or where it jumped off.
  double x() const { return _frog == Frog::kFlies || _frog == Frog::kFalls ? _from : roofX(_floor) + _offset; }
  /// Pixels from `x()` to the end of the jump.
  double reach() const { return _reach; }
  double roofX(int roof) const;
  /// The roofs so far, and the next few.
  const std::vector<Roof>& roofs() const { return _roofs; }
  int floor() const { return _floor; }
  int lives() const { return _lives; }
  /// How many jumps in a row have ended in the middle of a roof and lit its lamp.
  int lampsInARow() const { return _lampsInARow; }
  /// How many roofs Blot the cat is behind the frog, also a fraction.
  double catDistance() const { return _catDistance; }
  /// The last roof is reached.
  bool isWin() const { return _floor >= _settings.lastFloor; }

 private:
  void tick() override;
  void addRoofs();
  void addRoof();
  void land();
  // `beside`: how many pixels right of the middle of the roof the frog lands.
  void sitOnRoof(double beside);
  void reachRoof(double beside);
  void fall(Frog how);
  void endFall();

  const MiniJumpPoint _settings;
  GeneralRandom _random;
  std::vector<Roof> _roofs;
  Frog _frog = Frog::kSits;
  // The player's finger is down.
  bool _held = false;
  // Seconds since the play began, and since the current jump or fall began.
  double _time = 0, _motionTime = 0;
  // Where the jump or fall began, and how far the jump goes.
  double _from = 0, _reach = 0;
  // Pixels from the middle of the roof to the frog.
  double _offset = 0;
  double _catDistance;
  int _floor = 0, _lives, _lampsInARow = 0, _score = 0;
};

}  // namespace qel
