/*
 * Changes the rage of living fighters and records each change; when Rage reports no change,
 * nothing is recorded and the caller gets 0.
 */
#include "qel/battle/core/RageSystem.h"

#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/Unit.h"

namespace qel {

double RageSystem::damage(Unit& target, double amount, RunId runId) {
  if (!target.isAlive()) return 0;
  const auto change = target.rage.damage(amount);
  if (!change) return 0;
  // Raw and eft change sign, so that a loss stands below zero in the record; the caller still gets
  // eft as Rage gave it.
  recordChange(target, {-change->raw, -change->eft, change->val}, {}, runId);
  return change->eft;
}

double RageSystem::recover(Unit& target, double amount, RunId runId) {
  if (!target.isAlive()) return 0;
  // The factor stops at 0: a rate of 0.2 turns 50 into 60, a rate of -1.5 gives 0 and not a loss.
  const auto change = target.rage.recover(amount * std::max(0.0, 1 + target.attributes.rprecvrate.value()));
  if (!change) return 0;
  recordChange(target, *change, {}, runId);
  return change->eft;
}

void RageSystem::giveFor(Unit& target, std::string_view rule, double x, double y, RunId runId) {
  if (!target.isAlive()) return;
  const auto change = target.rage.apply(rule, x, y);
  if (change && change->eft > 0) recordChange(target, *change, rule, runId);
}

void RageSystem::recordChange(Unit& target, const RageChange& change, std::string_view reason, RunId runId) {
  _battle.record(target, record::RecRp{change, std::string(reason), runId});
}

}  // namespace qel
