#pragma once

#include <memory>
#include <vector>

#include "qel/battle/core/SkillTask.h"

namespace qel {

/// One player's running combo: cards and unique skills one after another. A bar shows when to tap for the next one. The
/// combo lasts until no skill keeps a fighter busy and no other can follow.
class ComboScheduler {
 public:
  ComboScheduler(BattleContext& battle, BattlePlayer& player);

  BattlePlayer& player() const { return _player; }
  /// Number of skills that the combo has so far.
  int count() const { return _count; }
  /// The lowest SkillTask::comboLevel() that may follow: 2 after a unique skill.
  int minimalLevel() const { return _minimalLevel; }
  /// Battle times at which the bar for the next tap opens and closes.
  double barStart() const { return _barStart; }
  double barEnd() const;
  bool barWaits() const;
  /// The grade that a tap would get now.
  ComboGrade gradeNow() const;

  Outcome canAppend(const SkillTask& task) const;
  /// Pays for the task and starts it.
  Outcome append(SkillTask task);
  /// Whether no skill keeps a fighter busy any more, and none can follow.
  bool isOver() const;
  /// Records the end of the combo, lets skills and buffs react to it, and deals new cards.
  void finish();

  bool canBeInterrupted() const;
  /// The rival interrupts the combo: its running skills are stopped.
  void interrupt();

 private:
  bool anythingPlayable() const;
  /// Adds a card's cost to the combo. Returns the number of the recipe that is complete with it, or 0.
  int addCost(int points);

  BattleContext& _battle;
  BattlePlayer& _player;
  int _count = 0;
  int _minimalLevel = 0;
  bool _interruptible = true;
  bool _broken = false;
  // Share that good timing adds to the damage.
  double _bonus = 0;
  double _lastStart = 0;
  double _barStart = 0, _barEnd = 0;
  // Energy points that each card of the combo has cost.
  std::vector<int> _costs;
  // Recipes that this combo has completed. Each counts only once.
  std::vector<int> _completedRecipes;
  // A skill of the combo.
  struct Running {
    RunId runId = 0;
    // Whether the skill still keeps its fighter busy.
    bool keepsBusy = true;
  };
  std::vector<std::shared_ptr<Running>> _running;
};

}  // namespace qel
