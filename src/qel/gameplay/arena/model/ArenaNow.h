#pragma once

#include <optional>
#include <vector>

#include "common/Fields.h"
#include "qel/gameplay/arena/model/ArenaReport.h"
#include "qel/gameplay/arena/model/ArenaSeason.h"

namespace qel {

/// An arena as the server tells it to its screens: who stands where, and whom the player may fight.
struct ArenaNow {
  ArenaSeason season;
  bool resting = false;
  int rank = 0, size = 0;
  // The highest first; members are the first three of all.
  std::vector<ArenaReport::Side> rivals, members;
  ArenaReport::Side own;
  FIELDS(season, resting, rank, size, rivals, members, own)
};

/// The same after a fight.
struct ArenaFought : ArenaNow {
  ArenaFight fight;
  // How many there were, when all tries went at once.
  std::optional<int> wins;
  template <class F>
  void fields(F& f) {
    ArenaNow::fields(f);
    f("fight", fight), f("wins", wins);
  }
};

}  // namespace qel
