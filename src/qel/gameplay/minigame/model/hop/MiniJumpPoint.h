#pragma once

#include <vector>

#include "common/Fields.h"

namespace qel {

/// The numbers of hop: a row of "MiniJumpPoint". Seconds and pixels.
struct MiniJumpPoint {
  /// What holds from a roof on.
  struct Band {
    int from = 1;
    std::vector<double> width, gap;  // the least and the most: of a roof, and from its middle to the last one's
    double speed = 340;              // of the growing arc
    double cat = 2.6;                // that Blot takes for a roof
    double sway = 0;                 // to each side, of the roofs that do
    FIELDS(from, width, gap, speed, cat, sway)
  };
  int lastFloor = 60, lives = 3;
  double flight = 0.45;          // that a hop takes
  double edge = 8, middle = 12;  // beside a roof that still holds him; from its middle, that lights the lamp
  int floorScore = 30, middleScore = 10, middleMost = 5, lifeScore = 100;
  int catLead = 3;  // roofs that Blot is behind at most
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
