#pragma once

#include <optional>
#include <vector>

#include "common/Fields.h"
#include "qel/gameplay/arena/model/ArenaReport.h"
#include "qel/gameplay/arena/model/ArenaSeason.h"

namespace qel {

/// What the server tells a client about an arena: the season, the places, and whom the player may fight.
struct ArenaNow {
  ArenaSeason season;
  bool resting = false;
  // The player's place, and the number of places in the arena.
  int rank = 0, size = 0;
  // Rivals begin with the highest place; `members` are the first three of the whole arena.
  std::vector<ArenaReport::Side> rivals, members;
  ArenaReport::Side own;
  FIELDS(season, resting, rank, size, rivals, members, own)
};

/// The arena's new state after a fight, and the fight itself.
struct ArenaAfterFight : ArenaNow {
  ArenaFight fight;
  // How many fights were won, when all tries were used at once.
  std::optional<int> wins;
  template <class F>
  void fields(F& f) {
    ArenaNow::fields(f);
    f("fight", fight), f("wins", wins);
  }
};

}  // namespace qel
