/*
 * Takes one use of a skill from payment to its end. consumeResource() has to succeed first;
 * startSkillTask() then tells the passive skills, and hands the use to the skill system with
 * callbacks for being dropped, for freeing the actor and for the end. The callbacks hold copies of
 * the task, so what was paid and the card's points must be set before the start. The actor's
 * `acting` count spans the time from the start until it is freed or dropped.
 */
#include "qel/battle/core/SkillTask.h"

#include <cmath>
#include <utility>

#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BuffSystem.h"
#include "qel/battle/core/RageSystem.h"
#include "qel/battle/core/SkillCards.h"
#include "qel/battle/core/Unit.h"

namespace qel {

namespace {

/// The triggers before and after a skill of that kind.
std::pair<Trigger, Trigger> triggersAround(SkillKind kind) {
  if (isCardSkill(kind)) return {Trigger::BeforeCardSkill, Trigger::AfterCardSkill};
  if (kind == SkillKind::Unique) return {Trigger::BeforeUniqueSkill, Trigger::AfterUniqueSkill};
  if (kind == SkillKind::Debut) return {Trigger::BeforeDebutSkill, Trigger::AfterDebutSkill};
  return {Trigger::BeforeRegularSkill, Trigger::AfterRegularSkill};
}

}  // namespace

SkillTask SkillTask::card(std::shared_ptr<SkillCard> card) {
  // The card is read here before the next line moves it away. Level 1 with successor level 1 lets
  // cards and unique skills follow.
  SkillTask task(card->actor, card->skill.kind, 1, 1, true);
  task._card = std::move(card);
  return task;
}

Outcome SkillTask::consumeResource(BattleContext& battle) {
  if (_kind == SkillKind::Unique) {
    if (const Outcome possible = _actor->canFireUniqueSkill(); !possible) return possible;
    // points() is capped at the maximum, so rage above it is not remembered as paid.
    _paid = _actor->rage.points();
    _actor->rage.setPoints(0);
    battle.record(*_actor, record::SynRp{});
  } else if (_card) {
    const double cost = _card->actualCost();
    if (cost > 0) {
      // Energy is taken before the card's status changes, so a refusal leaves the card as it was.
      if (!_actor->owner().consumeEnergy(cost)) return refused("EnergyNotEnough");
      _paid = cost;
      // A cost of 2500 counts as 3 points; a card that costs nothing keeps 0.
      _points = static_cast<int>(std::ceil(cost / 1000));
      _actor->owner().recordEnergyStatus();
    }
    // The card stays in use until beforeExecuting() marks it used or onCancelled() makes it normal
    // again.
    setCardStatus(battle, *_card, CardStatus::InUse);
  }
  return kDone;
}

void SkillTask::onCancelled(BattleContext& battle) const {
  if (_kind == SkillKind::Unique) {
    if (const auto back = _actor->rage.recover(_paid))
      battle.record(*_actor, record::SynRp{back->val, back->raw, back->eft});
  } else if (_card) {
    setCardStatus(battle, *_card, CardStatus::Normal);
    _actor->owner().regainEnergy(_paid);
    _actor->owner().recordEnergyStatus();
  }
}

void SkillTask::announce(BattleContext& battle, Trigger trigger, const SkillUse& use, const SkillReport* report) const {
  TriggerData data;
  data.actor = _actor;
  // Before the skill there is no report and the intended target is told; afterwards it is the
  // target in the report.
  data.target = report ? report->target : use.target;
  data.player = &_actor->owner();
  data.actcnt = use.actcnt;
  data.grade = use.grade;
  data.kind = _kind;
  data.report = report;
  battle.skills().trigger(trigger, data);
}

void SkillTask::beforeExecuting(BattleContext& battle, const SkillUse& use) {
  if (_kind == SkillKind::Unique) {
    ++_actor->uniqueUses;
    battle.events.willExecUniqueSkill(_actor->owner(), *_actor);
  } else if (_card) {
    // Marked before anyone is told, because renewSkillCard() looks for a used card: a renewal
    // during the events or triggers can then take this window.
    setCardStatus(battle, *_card, CardStatus::Used);
    battle.events.willUseSkillCard(_actor->owner(), *_actor, *_card);
  }
  announce(battle, triggersAround(_kind).first, use, nullptr);
}

void SkillTask::afterExecuting(BattleContext& battle, const SkillUse& use, const SkillReport& report) {
  if (_card) battle.events.didUseSkillCard(_actor->owner(), *_actor, *_card);
  announce(battle, triggersAround(_kind).second, use, &report);
}

RunId startSkillTask(BattleContext& battle, SkillTask task, SkillUse use, std::function<void()> released) {
  Unit& actor = task.actor();
  use.actor = &actor;
  use.kind = task.kind();
  // Raised before the passive skills are told, so that canAct() already refuses the actor as busy.
  // Either `dropped` or `released` must lower it again, and only one of them, or the count goes
  // wrong.
  ++actor.acting;
  actor.acted = true;
  task.beforeExecuting(battle, use);

  // The caller's callback is taken out first, since `use.ended` gets a new one below that calls it
  // last. The copy in `asStarted` is therefore without it.
  const auto ended = std::exchange(use.ended, {});
  const SkillUse asStarted = use;
  // Copies `released`, because the next callback moves it away.
  use.dropped = [&battle, &actor, task, released, ended](const SkillReport& report) {
    --actor.acting;
    task.onCancelled(battle);
    if (released) released();
    if (ended) ended(report);
  };
  use.released = [&battle, &actor, task, place = use.actcnt, released = std::move(released)] {
    --actor.acting;
    // The rage rule gets 1 for a regular skill and the card's points for a card; for unique skills
    // and other kinds points() is 0.
    const double points = task.kind() == SkillKind::Regular ? 1 : task.points();
    battle.rage().giveFor(actor, "afterSkill", points, place);
    battle.buffs().countEvent({CountedEvent::Acted, actor.side(), &actor, task.kind()});
    if (released) released();
  };
  use.ended = [&battle, &actor, task, asStarted, ended](const SkillReport& report) mutable {
    std::vector<const Unit*> struck;
    // Each fighter counts once, however often it was hit: hurts on A, A and B give the rule 2.
    for (const SkillHurt& hurt : report.hurts)
      if (std::ranges::find(struck, hurt.unit) == struck.end()) struck.push_back(hurt.unit);
    battle.rage().giveFor(actor, "hurtInSkill", static_cast<double>(struck.size()), 0, report.runId);
    task.afterExecuting(battle, asStarted, report);
    if (ended) ended(report);
  };
  return battle.skills().start(std::move(use));
}

}  // namespace qel
