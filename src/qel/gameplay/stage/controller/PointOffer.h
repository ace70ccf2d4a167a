#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

class BaseStagePoint;
class Label;
class World;

/// The team that fights there.
std::string_view teamTypeOf(const BaseStagePoint& point);

/// All that a player wants to know of a point before the fight.
struct PointOffer {
  struct Star {
    std::string text;
    bool earned = false;
  };
  struct Enemy {
    std::string model, name;
  };
  // Each kind once, the main opponent first.
  std::vector<Enemy> enemies;
  Rewards rewards;
  // The rewards are those of the first win.
  bool firstTime = false;
  std::vector<Star> stars;
  // See unusualEnds.
  std::vector<std::string> ends;
  double neededCombat = 0, ownCombat = 0;
  /// What the two numbers promise. Measured with teams as newcomers have them: below 0.9 more than one fight in five is
  /// lost, from 1.2 on next to none.
  enum class Odds { Weak, Even, Good };
  Odds odds() const {
    return ownCombat < 0.9 * neededCombat ? Odds::Weak : ownCombat < 1.2 * neededCombat ? Odds::Even : Odds::Good;
  }
  bool weak() const { return odds() == Odds::Weak; }

  static PointOffer of(World& world, const BaseStagePoint& point);
};

/// Red, plain or green.
void setOddsText(Label& label, PointOffer::Odds odds);
/// Hidden where all is as usual.
void showEnds(Label& label, const PointOffer& offer);

/// "Nobody folds"
std::string starText(World& world, const Value& condition);

/// What decides a point's fight beside folding everybody, and when it is over sooner or later than others. Nothing for
/// most. The row is that of one team, where two are asked for.
std::vector<std::string> unusualEnds(World& world, const Value& point);

}  // namespace qel
