#pragma once

#include <memory>

#include "qel/battle/core/BattleSkillSystem.h"

namespace qel {

class SkillCard;

/// One pending use of a skill: who acts, what it costs, and how it stands within a combo.
class SkillTask {
 public:
  static SkillTask regular(Unit& actor) { return {actor, SkillKind::Regular, 0, 0, true}; }
  static SkillTask debut(Unit& actor) { return {actor, SkillKind::Debut, 0, 1, false}; }
  /// After a unique skill only unique skills follow, unless it broke into the rival's combo.
  static SkillTask unique(Unit& actor, bool broke = false) {
    return {actor, SkillKind::Unique, 2, broke ? 1 : 2, false};
  }
  static SkillTask card(std::shared_ptr<SkillCard> card);
  /// Another skill makes the fighter use this one: it costs nothing and belongs to no combo.
  static SkillTask handedOver(Unit& actor, SkillKind kind) { return {actor, kind, 0, 0, true}; }

  Unit& actor() const { return *_actor; }
  SkillKind kind() const { return _kind; }
  const std::shared_ptr<SkillCard>& skillCard() const { return _card; }
  int comboLevel() const { return _comboLevel; }
  int successorMinimalLevel() const { return _successorMinimalLevel; }
  bool isInterruptible() const { return _interruptible; }
  /// Energy points that the card cost, rounded up; 0 for everything else.
  int points() const { return _points; }

  /// Energy for a card, all rage for a unique skill. What is refused costs nothing.
  Outcome consumeResource(BattleContext& battle);
  /// Gives it back: the task was dropped before anything came of it.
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
  void announce(BattleContext& battle, Trigger trigger, const SkillUse& use, const SkillReport* report) const;

  Unit* _actor;
  SkillKind _kind;
  std::shared_ptr<SkillCard> _card;
  int _comboLevel;
  int _successorMinimalLevel;
  bool _interruptible;
  int _points = 0;
  // Rage or energy
  double _paid = 0;
};

/// Starts a task that has been paid: its hooks, the run of its skill, and what the actor earns by acting.
/// `released` comes when the actor is free again, the use's own `ended` when all has been announced.
WorkId startSkillTask(BattleContext& battle, SkillTask task, SkillUse use, std::function<void()> released);

}  // namespace qel
