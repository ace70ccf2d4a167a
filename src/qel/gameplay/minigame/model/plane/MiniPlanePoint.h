#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/Fields.h"

namespace qel {

/// One of the flyer's guns. It fires each time an interval of `delayTime` is over, and after the last interval the
/// first one follows again.
struct PlaneGun {
  // Guns of other types never fire.
  std::string type = "MOVE";
  struct Factor {
    // Milliseconds before each shot.
    std::vector<double> delayTime;
    // Milliseconds before the first interval begins.
    double beginDelayTime = 0;
    FIELDS(delayTime, beginDelayTime)
  } factor;
  // Pixels a second, and degrees upwards.
  double speed = 900, angle = 0;
  // [right, up]: where shots start, in pixels from the flyer.
  std::vector<double> from;
  FIELDS(type, factor, speed, angle, from)
};

/// A row of "MiniPlaneEnemy": an enemy, or a thing to touch, that flies in from the right.
struct MiniPlaneEnemy {
  struct Shots {
    // Milliseconds between two shots, and before the first one.
    double every = 1000, first = 0;
    // Pixels a second.
    double speed = 300;
    // `fan` shots are fired at once, `spread` degrees apart.
    int fan = 1;
    double spread = 0;
    FIELDS(every, first, speed, fan, spread)
  };
  struct Way {
    // Pixels a second to the left.
    double speed = 200;
    // [pixels up and down, seconds of one wave]; empty for a straight way.
    std::vector<double> wave;
    // [pixels from the right edge, seconds to stay there]; empty without a stop.
    std::vector<double> stop;
    FIELDS(speed, wave, stop)
  };
  std::string type, picture;
  int hp = 1, score = 0;
  // What touching this thing brings: a row of "Reward", or "" for nothing.
  std::string boomReward;
  // 1 for the boss: the play is won when this enemy is beaten.
  int isBoss = 0;
  // How the enemy fires. Only the first entry is used; empty for an enemy that never fires.
  std::vector<Shots> shots;
  // [lowest, highest] place where the enemy flies in, in percent of the field's height.
  std::vector<int> appearPlace;
  Way way;
  template <class F>
  void fields(F& f) {
    f("Type", type), f("Picture", picture), f("hp", hp), f("score", score), f("boomReward", boomReward);
    f("IsCount", isBoss), f("BulletMoveType", shots), f("appearPlace", appearPlace), f("PlaneMoveType", way);
  }
};

/// The settings of a kite fight: a row of "MiniPlanePoint", with the rows of its enemies.
struct MiniPlanePoint {
  struct Wave {
    // Seconds from the play's beginning to the first enemy, and from one enemy to the next.
    double at = 0, gap = 0;
    std::string enemy;
    int count = 1;
    FIELDS(at, gap, enemy, count)
  };
  int lives = 3;
  // Seconds after a hit in which nothing hurts the flyer.
  double safe = 2;
  // The flyer's guns at each level. A kPlane5 raises the level, and a hit lowers it.
  std::vector<std::vector<PlaneGun>> guns;
  // Seconds from the boss's arrival to dawn, which ends the play.
  double bossTime = 35;
  // Points for each life left, and for each second left until dawn, when the boss is beaten.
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
