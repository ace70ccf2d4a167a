#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/Fields.h"

namespace qel {

/// What a gun of the flyer does: a shot each time an interval is over, the first one again after the last.
struct PlaneGun {
  // Others never fire
  std::string type = "MOVE";
  struct Factor {
    // Milliseconds
    std::vector<double> delayTime;
    // Before the first interval.
    double beginDelayTime = 0;
    FIELDS(delayTime, beginDelayTime)
  } factor;
  // Degrees upwards
  double speed = 900, angle = 0;
  // from the flyer, right and up.
  std::vector<double> from;
  FIELDS(type, factor, speed, angle, from)
};

/// A row of "MiniPlaneEnemy": whatever flies in from the right, good or bad.
struct MiniPlaneEnemy {
  struct Shots {
    // Milliseconds
    double every = 1000, first = 0;
    double speed = 300;
    // Shots at once, so many degrees apart.
    int fan = 1;
    double spread = 0;
    FIELDS(every, first, speed, fan, spread)
  };
  struct Way {
    // To the left
    double speed = 200;
    // [how far up and down, seconds]
    std::vector<double> wave;
    // [from the right edge, seconds to stay there]
    std::vector<double> stop;
    FIELDS(speed, wave, stop)
  };
  std::string type, picture;
  int hp = 1, score = 0;
  // A row of "Reward"
  std::string boomReward;
  // 1: the play is won when it comes down.
  int isCount = 0;
  std::vector<Shots> shots;
  // The lowest and the highest, in percent of the window.
  std::vector<int> appearPlace;
  Way way;
  template <class F>
  void fields(F& f) {
    f("Type", type), f("Picture", picture), f("hp", hp), f("score", score), f("boomReward", boomReward);
    f("IsCount", isCount), f("BulletMoveType", shots), f("appearPlace", appearPlace), f("PlaneMoveType", way);
  }
};

/// The numbers of a kite fight: a row of "MiniPlanePoint", with the enemies that come in it.
struct MiniPlanePoint {
  struct Wave {
    // Seconds
    double at = 0, gap = 0;
    std::string enemy;
    int count = 1;
    FIELDS(at, gap, enemy, count)
  };
  int lives = 3;
  // Seconds after a hit.
  double safe = 2;
  // Each better than the one before.
  std::vector<std::vector<PlaneGun>> guns;
  // Until dawn, once the big one is there.
  double bossTime = 35;
  int lifeScore = 100, secondScore = 10;
  std::vector<Wave> waves;
  std::map<std::string, MiniPlaneEnemy> enemies;
  template <class F>
  void fields(F& f) {
    f("Lives", lives), f("Safe", safe), f("Guns", guns), f("BossTime", bossTime), f("LifeScore", lifeScore);
    f("SecondScore", secondScore), f("Waves", waves);
  }
};

class ConfigReader;
MiniPlanePoint readMiniPlanePoint(ConfigReader& config, std::string_view id);

}  // namespace qel
