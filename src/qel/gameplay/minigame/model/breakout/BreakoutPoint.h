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
    int road = 0;  // three different numbers are three different roads, whichever
    std::string id;
  };
  struct Wave {
    int next = 0;  // until the one after it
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
  int background = 0;  // in which time it crosses the picture
  std::vector<Speed> speeds;
  double energyAtStart = 0, secondsForEnergy = 0;
  int mostEnergy = 0;
  int rageOfKill = 0, rageOfHurt = 0, neededRage = 0;
  std::vector<Card> cards;
  std::vector<Act> acts;
};

}  // namespace qel
