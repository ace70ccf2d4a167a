#pragma once

#include "qel/battle/core/skill/SkillKit.h"

/// Conditions that many passive skills have, and effects that they share. `run.actor` is the fighter that has the
/// skill.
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

/// How many enemies died by the skill that has just ended.
inline int killedEnemies(const Reaction& run) { return run.sumSkillHurts(!teammatesOf(run.actor.side())).deadly; }

/// The factor by which the actor's effect strength makes buffs stronger.
inline double effectStrength(const Run& run) { return 1 + run.actor.attributes.effectstrg.value(); }
/// Decides by chance whether a control effect of the owner works on the target of the skill that caused the event. 1
/// draw.
inline bool worksOnTarget(Reaction& run, double chance) {
  return run.probTest(run.evalProbValue1(*run.event.target, chance));
}

/// Makes a reaction act 50 milliseconds after its event, unless the owner has left the field by then.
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

/// Shows a plus sign over a fighter that has got a helpful buff.
inline void showPlus(Run& run, Unit& unit, std::vector<std::string> tags = {}) {
  run.applyBuff(unit, {.display = {"Plusbuff"}, .duration = 5000, .tags = std::move(tags)}, {effect::statusEffect()});
}
/// A buff without an effect, by which a skill remembers that something has happened.
inline void mark(Run& run, Unit& unit, const char* tag) {
  run.applyBuff(unit, {.tags = {tag}}, {effect::statusEffect()});
}

// Tags of a buff that raises damage and that enemies can't remove.
inline const std::vector<std::string> kLastingAttackTags{"ATKUP", "UNDISPELABLE"};

// --- for passive skills of souls
/// The name of a soul's skill, by the soul's hero and its stars.
inline std::string soulSkill(const char* hero, int star) {
  return std::string("SoulSkill_") + hero + "_Common_Star" + std::to_string(star);
}
/// Shows the text of a soul's skill over the head of the fighter that has it.
inline void showSoulText(Run& run, const char* hero, int star) {
  dalayqipao(run, run.actor, std::string("BattleCry_SoulSkill_") + hero + "_" + std::to_string(star),
             star == 5 ? 24 : 22);
}

}  // namespace qel
