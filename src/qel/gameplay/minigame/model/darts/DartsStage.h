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
  // [least, most]: a random speed between the two is added to `moveSpeed`.
  std::vector<double> speedShift;
  // How much faster the wheel turns after each dart that sticks.
  double accelerate = 0;
  // The probability that the wheel turns back, at each moment when it may.
  double direction = 0;
  // [from, to, number]: the wheel turns in cycles of `to` seconds. In each, it may turn back at `number` moments after
  // second `from`.
  std::vector<double> revertPoint;
  int dartNum = 1;
  std::vector<double> initialDart, initialReward;
  // The row of "Reward" at each place of `initialReward`.
  std::vector<std::string> reward;
  template <class F>
  void fields(F& f) {
    f("GameDuration", gameDuration), f("MoveSpeed", moveSpeed), f("SpeedShift", speedShift);
    f("Accelerate", accelerate), f("Direction", direction), f("RevertPoint", revertPoint), f("DartNum", dartNum);
    f("InitialDart", initialDart), f("InitialReward", initialReward), f("Reward", reward);
  }
};

/// The settings of darts: all rounds, and what is the same in each.
struct DartsRules {
  std::vector<DartsStage> stages;
  // Points for each dart that sticks.
  int perScore = 40;
  // Seconds. Two moments when the wheel may turn back are at least half of this apart.
  double revertGap = 0.8;
  // What each prize brings, by its row of "Reward".
  std::map<std::string, Amount> prizes;
  // Seconds that turning back takes.
  double accelerateTime = 0.4;
};
DartsRules readDartsRules(ConfigReader& config);

/// What all of these prizes hold together.
Amounts sumOf(const DartsRules& rules, const std::vector<std::string>& prizes);

}  // namespace qel
