#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"
#include "common/Value.h"

namespace qel {

/// A fight between two companies as every arena tells it: the server writes it, cards and lists of reports show it.
struct ArenaReport {
  struct Hero {
    std::string id;
    // 0 for the bench.
    int wave = 1;
    int pos = 1, level = 1, star = 1, quality = 10;
    // Of its health, from 0 to 1.
    double left = 1;
    FIELDS(id, wave, pos, level, star, quality, left)
  };
  struct Side {
    std::string rid, nickname, club, headImg, headFrame, declareText;
    // Whose puppet stands for the player.
    std::string hero;
    int level = 1, vip = 0;
    bool paper = false;
    // Health at the end.
    double combat = 0, hp = 0, hpMax = 0;
    // Places, or whatever the arena counts; 0 for none.
    int before = 0, rank = 0;
    // The grades that the places belong to, in an arena that has some.
    int stageBefore = 0, stage = 0;
    std::vector<Hero> heroes;
    FIELDS(rid, nickname, club, headImg, headFrame, declareText, hero, level, vip, paper, combat, hp, hpMax, before,
           rank, heroes, stageBefore, stage)
    /// "64%", or "0%" for nothing at all; the least that anybody keeps reads "0.1%".
    std::string healthText() const;
    /// From 0 to 100.
    double health() const;
  };

  std::string reportId;
  // Server seconds
  std::int64_t time = 0;
  // By the attacker
  bool won = false;
  // Of who liked it.
  int hearts = 0;
  // Won without a fight: there is nothing to watch.
  bool isWipe = false;
  // Since the player last looked at the list.
  bool isNew = false;
  // Whoever lists it may fight the rival again where he stands now.
  bool inReach = true;
  Side attacker, defender;
  /// "Hazel – MidnightTea", as they stand on the stage: whoever watches a fight of his own is on the left.
  std::string title(std::string_view watcher) const;
  FIELDS(reportId, time, won, isWipe, isNew, inReach, hearts, attacker, defender)
};

/// A fight and all that it can be watched by.
struct ArenaFight {
  ArenaReport report;
  Value records;
  FIELDS(report, records)
};

/// What the list of reports shows: the player's own, and the best of today.
struct ArenaReportLists {
  std::vector<ArenaReport> own, great;
  template <class F>
  void fields(F& f) {
    f("reports", own), f("great", great);
  }
};

}  // namespace qel
