#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/Fields.h"

namespace qel {

/// What a gun of the flyer does: a shot each time an interval is over, the first one again after the last.
struct PlaneGun {
  std::string type = "MOVE";  // others never fire
  struct Factor {
    std::vector<double> delayTime;  // milliseconds
    double beginDelayTime = 0;      // before the first interval
    FIELDS(delayTime, beginDelayTime)
  } factor;
  double speed = 900, angle = 0;  // degrees upwards
  std::vector<double> from;       // from the flyer, right and up
  FIELDS(type, factor, speed, angle, from)
};

/// A row of "MiniPlaneEnemy": whatever flies in from the right, good or bad.
struct MiniPlaneEnemy {
  struct Shots {
    double every = 1000, first = 0;  // milliseconds
    double speed = 300;
    int fan = 1;  // shots at once, so many degrees apart
    double spread = 0;
    FIELDS(every, first, speed, fan, spread)
  };
  struct Way {
    double speed = 200;        // to the left
    std::vector<double> wave;  // [how far up and down, seconds]
    std::vector<double> stop;  // [from the right edge, seconds to stay there]
    FIELDS(speed, wave, stop)
  };
  std::string type, picture;
  int hp = 1, score = 0;
  std::string boomReward;  // a row of "Reward"
  int isCount = 0;         // 1: the play is won when it comes down
  std::vector<Shots> shots;
  std::vector<int> appearPlace;  // the lowest and the highest, in percent of the window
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
    double at = 0, gap = 0;  // seconds
    std::string enemy;
    int count = 1;
    FIELDS(at, gap, enemy, count)
  };
  int lives = 3;
  double safe = 2;                          // seconds after a hit
  std::vector<std::vector<PlaneGun>> guns;  // each better than the one before
  double bossTime = 35;                     // until dawn, once the big one is there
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
