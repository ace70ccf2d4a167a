#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/Fields.h"

namespace qel {

/// One run over the map, from setting out until home, as the server keeps it in the secret "myth.game". Its floor is
/// kept by GridPlay.
struct MythRun {
  struct Fighter {
    // Share of full health.
    double hp = 1;
    double rp = 0;
    bool chief = false;
    FIELDS(hp, rp, chief)
  };

  std::string pointId;
  int floor = 0;
  // By rows of "MythEnemy"
  std::map<std::string, Fighter> fighters;
  // By position
  std::map<std::string, std::string> team;
  // Items that never leave the map.
  std::map<std::string, int> items;
  // Rows of "MythBuff"
  std::vector<std::string> buffs;
  // Names of the drawings from which the floors were made so far.
  std::vector<std::string> drawings;
  // Goods that the run has brought, by code.
  std::map<std::string, double> rewards;
  // Fractions of goods that perks have added, by code. They wait until they make a whole one.
  std::map<std::string, double> fractions;
  int revives = 0, perksBought = 0;
  double score = 0;
  bool won = false;
  // A hero has fallen on this floor.
  bool hasLostHero = false;
  // This run has had the one letter that can be found in it.
  bool letter = false;
  template <class F>
  void fields(F& f) {
    f("pointId", pointId);
    f("floor", floor);
    f("company", fighters);
    f("team", team);
    f("pockets", items);
    f("pins", buffs);
    f("drawings", drawings);
    f("rewards", rewards);
    f("fractions", fractions);
    f("revives", revives);
    f("perksBought", perksBought);
    f("score", score);
    f("won", won);
    f("folded", hasLostHero);
    f("letter", letter);
  }

  bool open() const { return !pointId.empty(); }
  /// True when nobody in the company is alive.
  bool areAllBeaten() const {
    for (const auto& [id, fighter] : fighters)
      if (fighter.hp > 0) return false;
    return open();
  }
};

}  // namespace qel
