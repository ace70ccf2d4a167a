/*
 * Plays a skill as a piece of work that lasts from start() to finish(). start() sets two timers,
 * one for the single hit and one for the end. Both carry just the id and look the work up again,
 * because it may have been stopped by then. Whether time runs out or the skill is stopped,
 * finish() ends the work and calls back with the report.
 */
#include "qel/battle/core/PlainSkillSystem.h"

#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/Unit.h"

namespace qel {

namespace {

// Factors from the data count only when there are exactly three; otherwise the rules decide by
// kind. The subtraction makes Card1 entry 0 of the table, so the card kinds must follow one
// another in the enum.
DamageFactor factorOf(const SkillRun& run) {
  const SkillData* skill = run.actor->skill(run.kind);
  if (skill && skill->args["dmgFactor"].size() == 3) {
    const Value& given = skill->args["dmgFactor"];
    return {given.at(0).number(), given.at(1).number(), given.at(2).number()};
  }
  if (isCardSkill(run.kind))
    return {1, rules::kCardFactors[static_cast<int>(run.kind) - static_cast<int>(SkillKind::Card1)], 0};
  return {1, run.kind == SkillKind::Unique ? rules::kUniqueFactor : rules::kRegularFactor, 0};
}

}  // namespace

SkillHurt PlainSkillSystem::hit(BattleContext& battle, const SkillRun& run, WorkId work) {
  // Either fighter may have fallen since the start. The empty result has no unit, and start()
  // leaves it out of the report.
  if (!run.target || !run.target->isAlive() || !run.actor->isAlive()) return {};
  const Damage damage = evalDamage(UnitSnapshot(*run.actor), UnitSnapshot(*run.target), factorOf(run), run.kind,
                                   run.combo, battle.random);
  const HurtResult hurt = battle.health().applyDamage(run.actor, *run.target, damage, work);
  return {run.target, hurt.eft, damage.crit, damage.block, hurt.deadly};
}

WorkId PlainSkillSystem::start(SkillRun run) {
  const WorkId work = _battle.newWork();
  const double cutIn = run.kind == SkillKind::Unique ? rules::kCutInTime : 0;
  const SkillData* skill = run.actor->skill(run.kind);
  const std::string name = (skill ? skill->id : std::string("~")) + ":main";
  _battle.record(*run.actor,
                 record::BeginSkill{work, run.target ? run.target->id() : "", name, cutIn > 0 ? "1#" + name : ""});
  // Keeps the formation system from removing the actor while the skill runs; finish() lowers the
  // count again.
  ++run.actor->references;
  _works.push_back({work, std::move(run), {work, true, {}}});

  _battle.timers.after(cutIn + rules::kHitTime, [this, work] {
    if (Work* running = find(work)) {
      // A copy, because the hit can set off a death that stops works, and erasing from `_works`
      // moves or destroys the entry. For the same reason the work is looked up again afterwards.
      const SkillRun run = running->run;
      const SkillHurt hurt = hit(_battle, run, work);
      if (Work* still = find(work); still && hurt.unit) still->report.hurts.push_back(hurt);
    }
  });
  _battle.timers.after(cutIn + rules::kPlainDuration, [this, work] { finish(work, "finish", true); });
  return work;
}

PlainSkillSystem::Work* PlainSkillSystem::find(WorkId work) {
  const auto found = std::find_if(_works.begin(), _works.end(), [work](const Work& other) { return other.id == work; });
  return found == _works.end() ? nullptr : &*found;
}

void PlainSkillSystem::finish(WorkId id, const char* reason, bool completed) {
  Work* running = find(id);
  if (!running) return;
  // Taken out of the list before the callbacks run, so these may start or stop skills, and a
  // second finish() for the same id does nothing.
  Work work = std::move(*running);
  _works.erase(_works.begin() + (running - _works.data()));
  --work.run.actor->references;
  work.report.completed = completed;
  _battle.record(*work.run.actor, record::EndSkill{id, reason});
  if (work.run.released) work.run.released();
  if (work.run.ended) work.run.ended(work.report);
}

void PlainSkillSystem::stop(WorkId work, const char* reason) { finish(work, reason, false); }

void PlainSkillSystem::stopActionsOf(Unit& unit, const char* reason) {
  // The ids are collected first, because finish() changes `_works`.
  std::vector<WorkId> works;
  for (const Work& work : _works)
    if (work.run.actor == &unit) works.push_back(work.id);
  for (const WorkId work : works) finish(work, reason, false);
}

}  // namespace qel
