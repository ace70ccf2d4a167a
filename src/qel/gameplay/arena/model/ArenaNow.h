#pragma once

#include <optional>
#include <vector>

#include "qel/gameplay/arena/model/ArenaReport.h"
#include "qel/gameplay/arena/model/ArenaSeason.h"

namespace qel {

/// An arena as the server tells it to its screens: who stands where, and whom the player may fight.
struct ArenaNow {
  ArenaSeason season;
  bool resting = false;
  int rank = 0, size = 0;
  std::vector<ArenaReport::Side> rivals, members;  // the highest first; members are the first three of all
  ArenaReport::Side own;
  FIELDS(season, resting, rank, size, rivals, members, own)
};

/// The same after a fight.
struct ArenaFought : ArenaNow {
  ArenaFight fight;
  std::optional<int> wins;  // how many there were, when all tries went at once
  template <class F>
  void fields(F& f) {
    ArenaNow::fields(f);
    f("fight", fight), f("wins", wins);
  }
};

}  // namespace qel
