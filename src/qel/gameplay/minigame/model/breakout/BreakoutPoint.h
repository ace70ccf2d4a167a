#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace qel {

class ConfigReader;

/// A row of "BreakoutPoint", the settings of the Backdrop Dash: its acts with their enemies, and Tarvik's health,
/// energy, rage and cards. Times are milliseconds where the name doesn't say seconds.
struct BreakoutPoint {
  BreakoutPoint(ConfigReader& config, std::string_view id);

  struct Foe {
    // Time after the wave began.
    int at = 0;
    // 0 to 2. Equal numbers are the same road; which one is drawn anew for each wave.
    int road = 0;
    std::string id;
  };
  struct Wave {
    // Time until the next wave begins.
    int next = 0;
    std::vector<Foe> foes;
  };
  struct Act {
    int length = 0;
    std::vector<Wave> waves;
  };
  // `speed` is the time in which Tarvik would cross the picture. `time` isn't used.
  struct Speed {
    int speed = 0, time = 0;
  };
  struct Card {
    std::string skillId;
    int dmg = 0;
    double cost = 0;
  };

  std::string id, role, boss;
  // After a bump Tarvik comes back `distance` pixels farther left, and nothing hurts him for `immortalTime`.
  int maxHp = 0, immortalTime = 0, distance = 0;
  // The time in which the background crosses the picture.
  int background = 0;
  // Tarvik's speed in each act. The last one holds for all further acts.
  std::vector<Speed> speeds;
  double energyAtStart = 0, secondsForEnergy = 0;
  int mostEnergy = 0;
  int rageOfKill = 0, rageOfHurt = 0, neededRage = 0;
  std::vector<Card> cards;
  std::vector<Act> acts;
};

}  // namespace qel
