#pragma once

#include <vector>

#include "common/Fields.h"

namespace qel {

/// The numbers of hop: a row of "MiniJumpPoint". Seconds and pixels.
struct MiniJumpPoint {
  /// What holds from a roof on.
  struct Band {
    int from = 1;
    // The least and the most: of a roof, and from its middle to the last one's.
    std::vector<double> width, gap;
    // Of the growing arc.
    double speed = 340;
    // That Blot takes for a roof.
    double cat = 2.6;
    // To each side, of the roofs that do.
    double sway = 0;
    FIELDS(from, width, gap, speed, cat, sway)
  };
  int lastFloor = 60, lives = 3;
  // That a hop takes.
  double flight = 0.45;
  // Beside a roof that still holds him; from its middle, that lights the lamp.
  double edge = 8, middle = 12;
  int floorScore = 30, middleScore = 10, middleMost = 5, lifeScore = 100;
  // Roofs that Blot is behind at most.
  int catLead = 3;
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

  /// Roofs where a play may begin at once, for whoever has been there.
  int getSweepFloor() const { return sweepFloor; }
  int getSweepMaxFloor() const { return sweepMaxFloor; }
};

}  // namespace qel
