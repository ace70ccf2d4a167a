/*
 * Runs one combo from its first skill to the rewards at its end. append() checks the tap, takes
 * its price, grades it against the current bar, then moves the bar and starts the skill, whose
 * callback marks it as no longer busy. The owner polls isOver() and then calls finish(), which
 * lets energy grow again. interrupt() stops the skills but leaves finish() to the caller.
 */
#include "qel/battle/controller/ComboScheduler.h"

#include <limits>

#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BuffSystem.h"
#include "qel/battle/core/ComboRecipes.h"
#include "qel/battle/core/RageSystem.h"
#include "qel/battle/core/SkillCards.h"
#include "qel/battle/core/Unit.h"

namespace qel {

ComboScheduler::ComboScheduler(BattleContext& battle, BattlePlayer& player) : _battle(battle), _player(player) {
  // Energy doesn't grow during the player's own combo.
  _player.pauseEnergy(true);
  _battle.record(_player, record::BeginCombo{});
  _battle.events.comboStarted(_player);
}

void ComboScheduler::finish() {
  _player.pauseEnergy(false);
  _battle.record(_player, record::EndCombo{_count, _broken});
  // A combo whose first skill was refused gives no rage, triggers nothing and deals no cards.
  if (_count == 0) return;
  for (Unit* unit : _player.fighters()) _battle.rage().giveFor(*unit, "ComboEnd", _count);
  for (Unit* unit : _battle.rival(_player).fighters()) _battle.rage().giveFor(*unit, "enemyComboEnd", _count);
  _battle.buffs().countEvent({CountedEvent::EndCombo, _player.side()});
  TriggerData data;
  data.player = &_player;
  data.actcnt = _count;
  _battle.skills().trigger(Trigger::ComboEnded, data);
  _battle.events.comboEnded(_player);
  dealSkillCards(_battle, _player);
}

ComboGrade ComboScheduler::gradeNow() const {
  if (_count == 0) return ComboGrade::None;
  return gradeOfTap(placeOnBar(_battle.time() - _barStart, barWaits()), rules::kNetworkGrace);
}

/// Whether the combo bar waits for running skills. It does for players who play by hand, after kTakeTime or where
/// combos can't be interrupted.
bool ComboScheduler::barWaits() const {
  return _player.byHand && (_player.takesTime || !_battle.setup.breakingEnabled);
}

/// A bar that waits doesn't end before the running skills do, so that their fighters can continue the combo.
double ComboScheduler::barEnd() const {
  // If the bar would close at 5000 but the skills have been idle since 6200, it ends at 6200.
  // While they run the end is infinite, so no tap is too late.
  if (!barWaits()) return _barEnd;
  const BattleSkillSystem& skills = _battle.skills();
  return skills.isIdle() ? std::max(_barEnd, skills.idleSince()) : std::numeric_limits<double>::infinity();
}

Outcome ComboScheduler::canAppend(const SkillTask& task) const {
  if (_broken) return refused("AlreadyBroken");
  if (task.comboLevel() < _minimalLevel) return refused("LevelTooLow");
  // The first skill has no bar to hit, so the time checks begin with the second.
  if (_count == 0) return kDone;
  if (_battle.time() < _lastStart + rules::kComboGap || _battle.time() < _barStart) return refused("TooEarly");
  if (_battle.time() > barEnd() + rules::kNetworkGrace) return refused("TooLate");
  return kDone;
}

Outcome ComboScheduler::append(SkillTask task) {
  if (const Outcome possible = canAppend(task); !possible) return possible;
  if (!_player.target()) return refused("NoPrimaryTarget");
  if (const Outcome paid = task.consumeResource(_battle); !paid) return paid;

  // Graded before `_count` and `_barStart` change, because gradeNow() reads both and the tap
  // belongs to the old bar.
  const ComboGrade grade = gradeNow();
  _bonus += grade == ComboGrade::Perfect ? rules::kPerfectBonus : grade == ComboGrade::Good ? rules::kGoodBonus : 0;
  _bonus = std::min(_bonus, rules::kMaxComboBonus);
  ++_count;
  _minimalLevel = std::max(_minimalLevel, task.successorMinimalLevel());
  _interruptible = task.isInterruptible();
  _lastStart = _battle.time();
  _barStart = _lastStart;
  // After a unique skill the bar opens only near the skill's end: with a duration of 3000 and a
  // lead of 500, it opens 2500 after the start.
  if (task.kind() == SkillKind::Unique)
    _barStart += std::max(0.0, _battle.skills().duration(task.actor(), SkillKind::Unique) - rules::kUniqueBarLead);
  _barEnd = _barStart + _battle.setup.comboTimeout;
  const int points = task.skillCard() ? task.points() : 0;
  const int recipe = task.skillCard() ? addCost(points) : 0;
  _battle.record(_player,
                 record::Combo{task.actor().id(), _count, task.comboLevel(), comboGradeName(grade), _bonus,
                               _barStart - _lastStart, _battle.setup.comboTimeout, points, recipe, _minimalLevel});
  if (recipe) _battle.skills().runEffect(comboEffectId(recipe), {}, task.actor());

  SkillUse use;
  use.target = _player.target();
  use.actcnt = _count;
  use.grade = grade;
  use.combo = _bonus;
  // The callback shares ownership of this entry, so it stays valid even if the scheduler is gone
  // by then.
  const auto running = std::make_shared<Running>();
  _running.push_back(running);
  running->runId = startSkillTask(_battle, task, std::move(use), [running] { running->keepsBusy = false; });
  return kDone;
}

int ComboScheduler::addCost(int points) {
  _costs.push_back(points);
  const int recipe = _player.setup().combos ? completedRecipe(_costs, _completedRecipes) : 0;
  if (recipe) _completedRecipes.push_back(recipe);
  return recipe;
}

bool ComboScheduler::anythingPlayable() const {
  // Uses the same grace as canAppend(), so the combo isn't closed while a late tap would still be
  // accepted.
  if (_battle.time() > barEnd() + rules::kNetworkGrace) return false;
  for (const Unit* unit : _player.fighters()) {
    if (unit->canFireUniqueSkill()) return true;
    // After a unique skill no card may follow, so only further unique skills can keep the combo
    // going.
    if (_minimalLevel > 1) continue;
    for (const auto& card : unit->cards)
      if (card && card->checkAvailability() && card->actualCost() <= _player.energy()) return true;
  }
  return false;
}

bool ComboScheduler::isOver() const {
  // isIdle() asks for all skills of the battle, because skills of the combo may have started others, which `_running`
  // doesn't have.
  if (!_battle.skills().isIdle()) return false;
  return _broken || !_player.target() || !anythingPlayable();
}

bool ComboScheduler::canBeInterrupted() const {
  // Only the latest skill counts: once it has ended, the rival can't interrupt, even if an earlier
  // one still runs.
  return !_broken && _interruptible && !_running.empty() && _running.back()->keepsBusy;
}

void ComboScheduler::interrupt() {
  // Set first, so that canAppend() refuses everything while the skills are being stopped. The loop
  // uses a copy and so stays valid even if `_running` changes meanwhile.
  _broken = true;
  for (const auto& running : std::vector(_running))
    if (running->keepsBusy) _battle.skills().stop(running->runId, "abort");
}

}  // namespace qel
