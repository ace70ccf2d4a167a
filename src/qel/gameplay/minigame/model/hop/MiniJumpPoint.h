#pragma once

#include <vector>

#include "common/Fields.h"

namespace qel {

/// The settings of Hop: a row of "MiniJumpPoint". Times are seconds, lengths pixels.
struct MiniJumpPoint {
  /// Settings that hold from roof `from` on.
  struct Band {
    int from = 1;
    // [least, most]. `gap` is the way from the middle of the last roof to the middle of this one.
    std::vector<double> width, gap;
    // How fast a jump grows while the frog is pressed, in pixels a second.
    double speed = 340;
    // The time that Blot the cat takes for a roof.
    double cat = 2.6;
    // How far roofs move to each side. Only some of the roofs sway.
    double sway = 0;
    FIELDS(from, width, gap, speed, cat, sway)
  };
  int lastFloor = 60, lives = 3;
  // The time that a jump takes.
  double flight = 0.45;
  // The frog may land up to `edge` beside a roof. Up to `middle` from the roof's middle, the frog lights the lamp.
  double edge = 8, middle = 12;
  // Points for a roof, for a lamp times the lamps in a row (at most `middleMost`), and at the end for each life left.
  int floorScore = 30, middleScore = 10, middleMost = 5, lifeScore = 100;
  // How many roofs Blot the cat is behind the frog, at most and at the beginning.
  int catLead = 3;
  // Who has reached roof `sweepFloor` may let the server play that far. Who has reached `sweepMaxFloor` may let it play
  // up to his best roof, for `sweepMaxDiamond` diamonds.
  int sweepFloor = 20, sweepMaxFloor = 40, sweepMaxDiamond = 10;
  std::vector<Band> bands;
  template <class F>
  void fields(F& f) {
    f("LastFloor", lastFloor), f("Lives", lives), f("Flight", flight), f("Edge", edge), f("Middle", middle);
    f("FloorScore", floorScore), f("MiddleScore", middleScore), f("MiddleMost", middleMost), f("LifeScore", lifeScore);
    f("CatLead", catLead), f("SweepFloor", sweepFloor), f("SweepMaxFloor", sweepMaxFloor);
    f("SweepMaxDiamond", sweepMaxDiamond), f("Bands", bands);
  }

  const Band& band(int floor) const {
    const Band* found = &bands.front();
    for (const Band& band : bands)
      if (band.from <= floor) found = &band;
    return *found;
  }

  int getSweepFloor() const { return sweepFloor; }
  int getSweepMaxFloor() const { return sweepMaxFloor; }
};

}  // namespace qel
