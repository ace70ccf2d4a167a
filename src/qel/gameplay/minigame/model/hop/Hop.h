#pragma once

#include <vector>

#include "common/Random.h"
#include "qel/gameplay/minigame/model/MiniGamePlay.h"
#include "qel/gameplay/minigame/model/hop/MiniJumpPoint.h"

namespace qel {

/// A paper frog hops from roof to roof, as far as he was pressed, and Blot the cat follows.
///
/// Places are pixels to the right of the first roof's middle. Roofs count from 0, which he starts on.
class Hop : public MiniGamePlay {
 public:
  struct Roof {
    double x = 0, width = 0;
    // To be looked at only: an arc ends as high as the roof.
    double rise = 0;
    double sway = 0, phase = 0;
    bool lit = false;
  };
  enum class Frog { kSits, kPressed, kFlies, kFalls, kFlees };

  Hop(MiniJumpPoint settings, int seed);

  /// He goes flat, and the arc grows; in the air, as soon as he sits again.
  void press();
  /// He hops along it.
  void letGo();
  /// He sits up again, and nothing has happened.
  void getUp();

  int getScore() const override { return _score; }
  Value report() const override;

  Frog frog() const { return _frog; }
  /// How much of a hop or a fall is over, from 0 to 1.
  double progress() const;
  /// Where he is, or where he jumped off.
  double x() const { return _frog == Frog::kFlies || _frog == Frog::kFalls ? _from : roofX(_floor) + _offset; }
  /// From there to the end of the arc.
  double reach() const { return _reach; }
  double roofX(int roof) const;
  /// The roofs so far, and some that are to come.
  const std::vector<Roof>& roofs() const { return _roofs; }
  int floor() const { return _floor; }
  int lives() const { return _lives; }
  /// Lamps lit in a row.
  int lamps() const { return _lamps; }
  /// Roofs between Blot and the frog.
  double cat() const { return _cat; }
  /// The last roof is reached.
  bool isWin() const { return _floor >= _settings.lastFloor; }

 private:
  void tick() override;
  void addRoofs();
  void addRoof();
  void land();
  void sit(double beside);
  void reachRoof(double beside);
  void fall(Frog how);
  void getBack();

  const MiniJumpPoint _settings;
  GeneralRandom _random;
  std::vector<Roof> _roofs;
  Frog _frog = Frog::kSits;
  // A finger rests on him.
  bool _held = false;
  // Since the play began; since he left his roof.
  double _time = 0, _moved = 0;
  double _from = 0, _reach = 0;
  // From the middle of his roof.
  double _offset = 0;
  double _cat;
  int _floor = 0, _lives, _lamps = 0, _score = 0;
};

}  // namespace qel
