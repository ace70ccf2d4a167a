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

/// All that a player wants to know of a point before the fight.
struct PointSummary {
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
  /// The chance to win, from ownCombat and neededCombat. Measured with newcomers' teams: below 0.9 they lose more than
  /// one fight in five, from 1.2 on almost none.
  enum class Odds { Weak, Even, Good };
  Odds odds() const {
    return ownCombat < 0.9 * neededCombat ? Odds::Weak : ownCombat < 1.2 * neededCombat ? Odds::Even : Odds::Good;
  }
  bool weak() const { return odds() == Odds::Weak; }

  static PointSummary of(World& world, const BaseStagePoint& point);
};

/// Colours the label red, plain or green.
void setOddsText(Label& label, PointSummary::Odds odds);
/// Shows PointSummary::ends; hides the label when there are none.
void showEnds(Label& label, const PointSummary& summary);

/// The text for a star's condition, such as "Nobody folds".
std::string starText(World& world, const Value& condition);

/// Texts about how a fight ends if not just by defeating everybody: a time limit that is shorter or wins it, an enemy
/// whose defeat wins it, or more waves than usual. Empty for most points. For a hard point, `point` is
/// HardStagePoint::getSide() of one team.
std::vector<std::string> unusualEnds(World& world, const Value& point);

}  // namespace qel
