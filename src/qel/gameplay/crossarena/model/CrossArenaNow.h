#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "qel/gameplay/arena/model/ArenaReport.h"

namespace qel {

/// The World Stage as the server tells it to its screens. A side's `rank` counts within its grade, `stage`.
struct CrossArenaNow {
  int size = 0;
  // The highest first
  std::vector<ArenaReport::Side> rivals;
  // best: the first of our town.
  ArenaReport::Side own, best;
  // The first three of all.
  std::vector<ArenaReport::Side> members;
  // By role id
  std::map<std::string, int> popularity;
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
