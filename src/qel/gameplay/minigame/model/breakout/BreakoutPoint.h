#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qel {

class ConfigReader;

/// One backdrop to dash along: its acts with whoever comes in them, and what Tarvik has to get through. Times are in
/// milliseconds, as in the tables.
struct BreakoutPoint {
  BreakoutPoint(ConfigReader& config, std::string_view id);

  struct Foe {
    int at = 0;
    // Three different numbers are three different roads, whichever.
    int road = 0;
    std::string id;
  };
  struct Wave {
    // Until the one after it.
    int next = 0;
    std::vector<Foe> foes;
  };
  struct Act {
    int length = 0;
    std::vector<Wave> waves;
  };
  struct Speed {
    int speed = 0, time = 0;
  };
  struct Card {
    std::string skillId;
    int dmg = 0;
    double cost = 0;
  };

  std::string id, role, boss;
  int maxHp = 0, immortalTime = 0, distance = 0;
  // In which time it crosses the picture.
  int background = 0;
  std::vector<Speed> speeds;
  double energyAtStart = 0, secondsForEnergy = 0;
  int mostEnergy = 0;
  int rageOfKill = 0, rageOfHurt = 0, neededRage = 0;
  std::vector<Card> cards;
  std::vector<Act> acts;
};

}  // namespace qel
