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
    double hp = 1;  // share of full health
    double rp = 0;
    bool chief = false;
    FIELDS(hp, rp, chief)
  };

  std::string pointId;
  int floor = 0;
  std::map<std::string, Fighter> company;   // by rows of "MythEnemy"
  std::map<std::string, std::string> team;  // by position
  std::map<std::string, int> pockets;       // items that never leave the map
  std::vector<std::string> pins;            // rows of "MythBuff"
  std::vector<std::string> drawings;        // of the floors so far
  std::map<std::string, double> rewards;    // all since setting out
  std::map<std::string, double> fractions;  // of goods, by code: what perks add and no whole one has come of yet
  int revives = 0, perksBought = 0;
  double score = 0;
  bool won = false;
  bool folded = false;  // somebody did, on this floor
  bool letter = false;  // this run has had its letter
  FIELDS(pointId, floor, company, team, pockets, pins, drawings, rewards, fractions, revives, perksBought, score, won,
         folded, letter)

  bool open() const { return !pointId.empty(); }
  /// Nobody stands any more.
  bool fallen() const {
    for (const auto& [id, fighter] : company)
      if (fighter.hp > 0) return false;
    return open();
  }
};

}  // namespace qel
