#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/Value.h"

namespace qel {

/// A fight between two companies as every arena tells it: the server writes it, cards and lists of reports show it.
struct ArenaReport {
  struct Hero {
    std::string id;
    int wave = 1;  // 0 for the bench
    int pos = 1, level = 1, star = 1, quality = 10;
    double left = 1;  // of its health, from 0 to 1
    template <class F>
    void fields(F& f) {
      f("id", id), f("wave", wave), f("pos", pos), f("level", level), f("star", star), f("quality", quality);
      f("left", left);
    }
  };
  struct Side {
    std::string rid, nickname, club, headImg, headFrame, declareText;
    std::string hero;  // whose puppet stands for the player
    int level = 1, vip = 0;
    bool paper = false;
    double combat = 0, hp = 0, hpMax = 0;  // health at the end
    int before = 0, rank = 0;              // places, or whatever the arena counts; 0 for none
    int stageBefore = 0, stage = 0;        // the grades that the places belong to, in an arena that has some
    std::vector<Hero> heroes;
    template <class F>
    void fields(F& f) {
      f("rid", rid), f("nickname", nickname), f("club", club), f("headImg", headImg), f("headFrame", headFrame);
      f("declareText", declareText), f("hero", hero), f("level", level), f("vip", vip), f("paper", paper);
      f("combat", combat), f("hp", hp), f("hpMax", hpMax), f("before", before), f("rank", rank), f("heroes", heroes);
      f("stageBefore", stageBefore), f("stage", stage);
    }
    /// "64%", or "0%" for nothing at all; the least that anybody keeps reads "0.1%".
    std::string healthText() const;
    /// From 0 to 100.
    double health() const;
  };

  std::string reportId;
  std::int64_t time = 0;  // server seconds
  bool won = false;       // by the attacker
  int hearts = 0;         // of who liked it
  bool isWipe = false;    // won without a fight: there is nothing to watch
  bool isNew = false;     // since the player last looked at the list
  bool inReach = true;    // whoever lists it may fight the rival again where he stands now
  Side attacker, defender;
  template <class F>
  void fields(F& f) {
    f("reportId", reportId), f("time", time), f("won", won), f("isWipe", isWipe), f("isNew", isNew);
    f("inReach", inReach), f("hearts", hearts);
    f("attacker", attacker), f("defender", defender);
  }
};

/// A fight and all that it can be watched by.
struct ArenaFight {
  ArenaReport report;
  Value records;
  template <class F>
  void fields(F& f) {
    f("report", report), f("records", records);
  }
};

}  // namespace qel
