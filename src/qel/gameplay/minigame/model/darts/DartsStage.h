#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class ConfigReader;

/// A round of darts: a row of "DartsStage". Places are shares of a turn, speeds turns a second.
struct DartsStage {
  double gameDuration = 60, moveSpeed = 0.5;
  // A random speed between the two is added.
  std::vector<double> speedShift;
  // For each dart that sticks.
  double accelerate = 0;
  // Chance to turn back, each time there is one.
  double direction = 0;
  // Seconds: begin and end of the stretch with such chances, and how many.
  std::vector<double> revertPoint;
  int dartNum = 1;
  std::vector<double> initialDart, initialReward;
  // Of each place, a row of "Reward"
  std::vector<std::string> reward;
  template <class F>
  void fields(F& f) {
    f("GameDuration", gameDuration), f("MoveSpeed", moveSpeed), f("SpeedShift", speedShift);
    f("Accelerate", accelerate), f("Direction", direction), f("RevertPoint", revertPoint), f("DartNum", dartNum);
    f("InitialDart", initialDart), f("InitialReward", initialReward), f("Reward", reward);
  }
};

/// All that a play of darts goes by.
struct DartsRules {
  std::vector<DartsStage> stages;
  // For a dart that sticks.
  int perScore = 40;
  // Seconds, half of it free of chances to turn back at the end of each slice.
  double revertGap = 0.8;
  // By row of "Reward"
  std::map<std::string, Amount> prizes;
  // Seconds that turning back takes.
  double accelerateTime = 0.4;
};
DartsRules readDartsRules(ConfigReader& config);

/// What all of these prizes hold together.
Amounts sumOf(const DartsRules& rules, const std::vector<std::string>& prizes);

}  // namespace qel
