#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

class BaseStagePoint;
class Label;
class World;

/// The TeamType that fights at a point.
std::string_view teamTypeOf(const BaseStagePoint& point);

/// What a player wants to know about a point before the fight.
struct PointSummary {
  struct Star {
    std::string text;
    bool earned = false;
  };
  struct Enemy {
    std::string model, name;
  };
  // Each kind of enemy once, the main enemy first.
  std::vector<Enemy> enemies;
  Rewards rewards;
  // Whether the player has not won the point yet. Then `rewards` are those of the first victory.
  bool firstTime = false;
  std::vector<Star> stars;
  // Texts about unusual ways in which the fight ends, see unusualEnds().
  std::vector<std::string> ends;
  // The combat values that the point asks for and that the player's team has.
  double neededCombat = 0, ownCombat = 0;
  /// The chance to win, from ownCombat and neededCombat. Measured with new players' teams: below 0.9 they lose more
  /// than one fight in five, from 1.2 on almost none.
  enum class Odds { Weak, Even, Good };
  Odds odds() const {
    return ownCombat < 0.9 * neededCombat ? Odds::Weak : ownCombat < 1.2 * neededCombat ? Odds::Even : Odds::Good;
  }
  bool weak() const { return odds() == Odds::Weak; }

  static PointSummary of(World& world, const BaseStagePoint& point);
};

/// Colours the label by the chance to win: red for Weak, the usual colour for Even, green for Good.
void setOddsText(Label& label, PointSummary::Odds odds);
/// Shows PointSummary::ends; hides the label when there are none.
void showEnds(Label& label, const PointSummary& summary);

/// The text for the condition of a star, such as "Nobody folds" for a victory without defeated heroes.
std::string starText(World& world, const Value& condition);

/// Texts about unusual ways in which a fight ends: a shorter time limit than usual, a victory when the time is over, an
/// enemy whose defeat wins the fight, or more waves than usual. Empty for most points. For a hard point, `point` is
/// HardStagePoint::getSide() of one team.
std::vector<std::string> unusualEnds(World& world, const Value& point);

}  // namespace qel
