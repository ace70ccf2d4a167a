#pragma once

#include "qel/battle/core/skill/SkillKit.h"

/// What passive skills ask first, and what many of them do. `run.actor` is the fighter that has the skill.
namespace qel {

inline bool isOwnSkill(const Reaction& run) { return run.event.actor == &run.actor; }
inline bool isSkillOfOwnSide(const Reaction& run) {
  return run.event.actor && run.event.actor->side() == run.actor.side();
}
inline bool isAimedAtOwner(const Reaction& run) { return run.event.target == &run.actor; }
/// The actor's teammates among the units that entered, revived or died.
inline std::vector<Unit*> teammatesAmong(const Reaction& run) {
  std::vector<Unit*> units = run.event.units;
  std::erase_if(units, [&](const Unit* unit) { return unit->side() != run.actor.side(); });
  return units;
}

/// How many enemies died by the skill that is over.
inline int killedEnemies(const Reaction& run) { return run.sumSkillHurts(!teammatesOf(run.actor.side())).deadly; }

inline double effectStrength(const Run& run) { return 1 + run.actor.attributes.effectstrg.value(); }
/// Whether an effect of the owner works on the target of the skill that begins now. 1 draw.
inline bool worksOnTarget(Reaction& run, double chance) {
  return run.probTest(run.evalProbValue1(*run.event.target, chance));
}

/// Lets a reaction act 50 milliseconds after the event, unless the owner has gone by then.
inline React shortly(const React& react) {
  return [react](Reaction& run) { run.delayCall(50, [&react, &run] { react(run); }); };
}

/// Defines a passive skill that reacts before every card skill, unique skill and debut, whoever uses it.
inline SkillFamily beforeSkills(SkillIndex& skills, const std::string& name, const React& react) {
  return skills.passive(name, Trigger::BeforeCardSkill, react)
      .triggeredBy(Trigger::BeforeUniqueSkill, react)
      .triggeredBy(Trigger::BeforeDebutSkill, react);
}
/// Defines a passive skill that reacts after every card skill, unique skill and debut.
inline SkillFamily afterSkills(SkillIndex& skills, const std::string& name, const React& react) {
  return skills.passive(name, Trigger::AfterCardSkill, react)
      .triggeredBy(Trigger::AfterUniqueSkill, react)
      .triggeredBy(Trigger::AfterDebutSkill, react);
}
/// Defines a passive skill that reacts before every unique skill and debut.
inline SkillFamily beforeUniques(SkillIndex& skills, const std::string& name, const React& react) {
  return skills.passive(name, Trigger::BeforeUniqueSkill, react).triggeredBy(Trigger::BeforeDebutSkill, react);
}

/// Shows a plus over a unit that has got something good.
inline void showPlus(Run& run, Unit& unit, std::vector<std::string> tags = {}) {
  run.applyBuff(unit, {.display = {"Plusbuff"}, .duration = 5000, .tags = std::move(tags)}, {effect::statusEffect()});
}
/// A buff without an effect, by which a skill remembers that something has happened.
inline void mark(Run& run, Unit& unit, const char* tag) {
  run.applyBuff(unit, {.tags = {tag}}, {effect::statusEffect()});
}

/// A buff that lasts until anybody on the actor's side has acted.
inline BuffConfig forNextAct(const Run& run, std::vector<std::string> tags) {
  return {.times = acted(1, ofActorSide(run.actor)), .tags = std::move(tags)};
}
inline const std::vector<std::string> kLastingAttackTags{"ATKUP", "UNDISPELABLE"};

// --- for skills of souls, which players know as Shadows: named by the soul's hero and its stars
inline std::string soulSkill(const char* hero, int star) {
  return std::string("SoulSkill_") + hero + "_Common_Star" + std::to_string(star);
}
inline void showSoulText(Run& run, const char* hero, int star) {
  dalayqipao(run, run.actor, std::string("BattleCry_SoulSkill_") + hero + "_" + std::to_string(star),
             star == 5 ? 24 : 22);
}

}  // namespace qel
