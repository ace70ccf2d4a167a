#pragma once

#include <memory>
#include <vector>

#include "qel/battle/core/SkillTask.h"

namespace qel {

/// One player's running combo: cards and unique skills one after another, timed by a bar. It lasts until all its skills
/// have let go of their fighters.
class ComboScheduler {
 public:
  ComboScheduler(BattleContext& battle, BattlePlayer& player);

  BattlePlayer& player() const { return _player; }
  int count() const { return _count; }
  /// The lowest level that may follow: 2 after a unique skill.
  int minimalLevel() const { return _minimalLevel; }
  /// When the bar for the next tap opens and closes.
  double barStart() const { return _barStart; }
  double barEnd() const;
  bool barWaits() const;
  /// What a tap would be worth now.
  ComboGrade gradeNow() const;

  Outcome canAppend(const SkillTask& task) const;
  /// Pays for the task and starts it.
  Outcome append(SkillTask task);
  /// Nothing runs and nothing can follow.
  bool isOver() const;
  /// Tells everybody, and deals new cards.
  void finish();

  bool canBeInterrupted() const;
  /// The rival cuts in: what is still to come of the running skills is lost.
  void breakUp();

 private:
  bool anythingPlayable() const;
  /// The recipe that these points complete, or 0.
  int addCost(int points);

  BattleContext& _battle;
  BattlePlayer& _player;
  int _count = 0;
  int _minimalLevel = 0;
  bool _interruptible = true;
  bool _broken = false;
  double _bonus = 0;
  double _lastStart = 0;
  double _barStart = 0, _barEnd = 0;
  std::vector<int> _costs;
  // Recipes, each once a combo.
  std::vector<int> _fired;
  struct Running {
    WorkId work = 0;
    bool holds = true;
  };
  std::vector<std::shared_ptr<Running>> _running;
};

}  // namespace qel
