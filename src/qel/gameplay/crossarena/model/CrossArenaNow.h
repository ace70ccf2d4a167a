#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "qel/gameplay/arena/model/ArenaReport.h"

namespace qel {

/// What the server tells about the World Stage. A side's `rank` counts within its grade, `stage`.
struct CrossArenaNow {
  // Players in the whole ranking.
  int size = 0;
  // The rivals to choose from, the highest first.
  std::vector<ArenaReport::Side> rivals;
  // `best` is the player with the best place in the player's own town.
  ArenaReport::Side own, best;
  // The first three of the whole ranking.
  std::vector<ArenaReport::Side> members;
  // Cheers by role id.
  std::map<std::string, int> popularity;
  FIELDS(size, rivals, own, best, members, popularity)
};

/// The new ranking after a fight, and the fight itself.
struct CrossArenaAfterFight : CrossArenaNow {
  ArenaFight fight;
  template <class F>
  void fields(F& f) {
    CrossArenaNow::fields(f);
    f("fight", fight);
  }
};

}  // namespace qel
