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
  std::vector<double> speedShift;   // a random speed between the two is added
  double accelerate = 0;            // for each dart that sticks
  double direction = 0;             // chance to turn back, each time there is one
  std::vector<double> revertPoint;  // seconds: begin and end of the stretch with such chances, and how many
  int dartNum = 1;
  std::vector<double> initialDart, initialReward;
  std::vector<std::string> reward;  // of each place, a row of "Reward"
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
  int perScore = 40;                     // for a dart that sticks
  double revertGap = 0.8;                // seconds, half of it free of chances to turn back at the end of each slice
  std::map<std::string, Amount> prizes;  // by row of "Reward"
  double accelerateTime = 0.4;           // seconds that turning back takes
};
DartsRules readDartsRules(ConfigReader& config);

/// What all of these prizes hold together.
Amounts sumOf(const DartsRules& rules, const std::vector<std::string>& prizes);

}  // namespace qel
