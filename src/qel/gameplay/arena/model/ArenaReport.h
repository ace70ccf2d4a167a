#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"
#include "common/Value.h"

namespace qel {

/// The report of a fight between two teams, the same for all arenas. The server writes it; popups and lists show it.
struct ArenaReport {
  struct Hero {
    std::string id;
    // The team in which the hero fought, from 1; 0 for the bench.
    int wave = 1;
    int pos = 1, level = 1, star = 1, quality = 10;
    // The share of health that the hero has left, from 0 to 1.
    double left = 1;
    FIELDS(id, wave, pos, level, star, quality, left)
  };
  struct Side {
    std::string rid, nickname, club, headImg, headFrame, declareText;
    // The hero whose figure stands for the player.
    std::string hero;
    int level = 1, vip = 0;
    // True for a player whom the server plays, no real person.
    bool isNeighbour = false;
    // `hp` is the health at the end.
    double combat = 0, hp = 0, hpMax = 0;
    // The side's place before and after the fight, or whatever else the arena counts; 0 for none.
    int before = 0, rank = 0;
    // The grades to which the places belong, in arenas with grades.
    int stageBefore = 0, stage = 0;
    std::vector<Hero> heroes;
    template <class F>
    void fields(F& f) {
      f("rid", rid), f("nickname", nickname), f("club", club), f("headImg", headImg), f("headFrame", headFrame);
      f("declareText", declareText), f("hero", hero), f("level", level), f("vip", vip), f("paper", isNeighbour);
      f("combat", combat), f("hp", hp), f("hpMax", hpMax), f("before", before), f("rank", rank), f("heroes", heroes);
      f("stageBefore", stageBefore), f("stage", stage);
    }
    /// The health that the side has left: "64.2%", or "0%" without any. The least that is shown otherwise is "0.1%".
    std::string healthText() const;
    /// From 0 to 100.
    double health() const;
  };

  std::string reportId;
  // Server seconds
  std::int64_t time = 0;
  // The attacker has won.
  bool won = false;
  // How many players like the report.
  int hearts = 0;
  // Won without a fight: there is nothing to watch.
  bool isWipe = false;
  // The player has not seen the report in his list yet.
  bool isNew = false;
  // The rival stands above the player now, at a place that the player may fight for.
  bool inReach = true;
  Side attacker, defender;
  /// Both names as the teams stand in the battle, from left to right: "Hazel – MidnightTea". A `watcher` who took part
  /// comes first.
  std::string title(std::string_view watcher) const;
  FIELDS(reportId, time, won, isWipe, isNew, inReach, hearts, attacker, defender)
};

/// A fight's report, and the records to replay it.
struct ArenaFight {
  ArenaReport report;
  Value records;
  FIELDS(report, records)
};

/// What the list of reports shows: the player's own fights, and the best of today.
struct ArenaReportLists {
  std::vector<ArenaReport> own, great;
  template <class F>
  void fields(F& f) {
    f("reports", own), f("great", great);
  }
};

}  // namespace qel
