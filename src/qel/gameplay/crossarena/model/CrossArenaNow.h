#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/arena/model/ArenaReport.h"

namespace qel {

/// The World Stage as the server tells it to its screens. A side's `rank` counts within its grade, `stage`.
struct CrossArenaNow {
  int size = 0;
  std::vector<ArenaReport::Side> rivals;   // the highest first
  ArenaReport::Side own, best;             // best: the first of our town
  std::vector<ArenaReport::Side> members;  // the first three of all
  std::map<std::string, int> popularity;   // by role id
  FIELDS(size, rivals, own, best, members, popularity)
};

/// The same after a fight.
struct CrossArenaFought : CrossArenaNow {
  ArenaFight fight;
  template <class F>
  void fields(F& f) {
    CrossArenaNow::fields(f);
    f("fight", fight);
  }
};

}  // namespace qel
