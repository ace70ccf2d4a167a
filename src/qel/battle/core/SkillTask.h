#pragma once

#include <memory>

#include "qel/battle/core/BattleSkillSystem.h"

namespace qel {

class SkillCard;

/// One use of a skill that is about to start: who acts, what it costs, and what may follow it in a combo.
class SkillTask {
 public:
  static SkillTask regular(Unit& actor) { return {actor, SkillKind::Regular, 0, 0, true}; }
  static SkillTask debut(Unit& actor) { return {actor, SkillKind::Debut, 0, 1, false}; }
  /// After a unique skill only unique skills may follow, unless it interrupts the rival's combo.
  static SkillTask unique(Unit& actor, bool interrupts = false) {
    return {actor, SkillKind::Unique, 2, interrupts ? 1 : 2, false};
  }
  static SkillTask card(std::shared_ptr<SkillCard> card);
  /// A skill that another skill makes the fighter use. It costs nothing and belongs to no combo.
  static SkillTask startedBySkill(Unit& actor, SkillKind kind) { return {actor, kind, 0, 0, true}; }

  Unit& actor() const { return *_actor; }
  SkillKind kind() const { return _kind; }
  const std::shared_ptr<SkillCard>& skillCard() const { return _card; }
  /// 2 for unique skills, 1 for cards, 0 for all others.
  int comboLevel() const { return _comboLevel; }
  /// The lowest comboLevel() that may follow in the same combo.
  int successorMinimalLevel() const { return _successorMinimalLevel; }
  bool isInterruptible() const { return _interruptible; }
  /// Energy points that the card cost, rounded up; 0 for everything else.
  int points() const { return _points; }

  /// Pays energy for a card, or all rage for a unique skill. A refused task costs nothing.
  Outcome consumeResource(BattleContext& battle);
  /// Gives back what was paid, because the task was dropped before it had any effect.
  void onCancelled(BattleContext& battle) const;
  void beforeExecuting(BattleContext& battle, const SkillUse& use);
  void afterExecuting(BattleContext& battle, const SkillUse& use, const SkillReport& report);

 private:
  SkillTask(Unit& actor, SkillKind kind, int comboLevel, int successorMinimalLevel, bool interruptible)
      : _actor(&actor),
        _kind(kind),
        _comboLevel(comboLevel),
        _successorMinimalLevel(successorMinimalLevel),
        _interruptible(interruptible) {}
  /// Lets the passive skills react that wait for this trigger.
  void announce(BattleContext& battle, Trigger trigger, const SkillUse& use, const SkillReport* report) const;

  Unit* _actor;
  SkillKind _kind;
  std::shared_ptr<SkillCard> _card;
  int _comboLevel;
  int _successorMinimalLevel;
  bool _interruptible;
  int _points = 0;
  // Rage or energy that was paid.
  double _paid = 0;
};

/// Starts a task that has been paid: tells passive skills about it, runs its skill, and gives the actor rage for it.
/// `released` is called when the actor is free again, `use.ended` after passive skills have been told of the end.
RunId startSkillTask(BattleContext& battle, SkillTask task, SkillUse use, std::function<void()> released);

}  // namespace qel
