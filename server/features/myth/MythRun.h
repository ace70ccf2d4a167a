#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/Fields.h"

namespace qel {

/// A run on the Moth Map, as the server stores it in the secret "myth.game". GridPlay stores the run's floor.
struct MythRun {
  struct Fighter {
    // The share of full health; 0 for a beaten fighter.
    double hp = 1;
    // The fighter's rage.
    double rp = 0;
    // Whether the fighter leads the run. He can't be taken out of the team.
    bool chief = false;
    FIELDS(hp, rp, chief)
  };

  // A row of "MythPoint"; "" when there is no run.
  std::string pointId;
  int floor = 0;
  // The fighters who are on the map with the player, by rows of "MythEnemy".
  std::map<std::string, Fighter> fighters;
  // The fighters in the team, by position.
  std::map<std::string, std::string> team;
  // Items that exist only during the run, such as keys, with their amounts.
  std::map<std::string, int> items;
  // The bonuses that the player has found: rows of "MythBuff".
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
  // Whether a fighter was beaten on this floor.
  bool hasLostHero = false;
  // Whether this run has already had a floor with a letter. There is only one in a run.
  bool letter = false;
  // The keys are older than the members' names.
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
  /// Whether a run is open and all its fighters are beaten.
  bool areAllBeaten() const {
    for (const auto& [id, fighter] : fighters)
      if (fighter.hp > 0) return false;
    return open();
  }
};

}  // namespace qel
