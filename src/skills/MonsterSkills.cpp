#include "qel/battle/core/skill/SkillKit.h"

// Skills of monsters in the campaign, and passive skills for team battles. Some monsters run away.

namespace qel {
namespace {

/// The monster leaves the battle.
Steps runAway(Cast& run) {
  run.flee(600);
  return {};
}

/// Makes critical hits more likely and hits the target eight times.
Steps snap(Cast& cast) {
  cast.approach({-1, 0}, "skill1:M002_skill1");
  co_await cast.at(333);
  const double strength = cast.loadUnit(cast.actor).effectstrg;
  cast.applyBuff(cast.actor, {.times = endCombo(1, ofActorSide(cast.actor))},
                 {numericEffect(+attr::critrate, 0.5 * (1 + 0.5 * strength))});
  const Damage damage = cast.evalDamage(cast.loadUnit(cast.actor), cast.loadUnit(cast.target), {1, 1, 0});
  cast.applyHPMultiDamage(
      cast.target, damage,
      {{0, 0.1}, {100, 0.1}, {167, 0.1}, {233, 0.1}, {300, 0.1}, {367, 0.1}, {433, 0.1}, {500, 0.3}});
}

/// The monster hits the target only while it has teammates. Otherwise it says a line and leaves the battle.
Steps braveInCompany(Cast& cast, const char* line) {
  if (cast.friendUnits().size() < 2 && cast.friendUnits(marked({"HERO"})).empty()) {
    co_await cast.after(100);
    cast.speak(cast.actor, line, 1000);
    cast.flee(2400);
    co_return;
  }
  cast.approach({-0.6, 0}, "skill1");
  co_await cast.at(300);
  cast.applyHPMultiDamage(
      cast.target, cast.evalDamage(cast.loadUnit(cast.actor), cast.loadUnit(cast.target), {1, 1, 0}), evenly({0, 633}));
}

/// The monster says one of three lines and leaves the battle.
Steps sayAndLeave(Cast& run) {
  run.speak(run.actor, "SK_GeneralSkill_Flee" + std::to_string(run.random(1, 3)), 500);
  co_await run.after(600);
  run.flee(600);
}

/// Hits all enemies.
Steps everybodyAtOnce(Cast& cast) {
  cast.assignRoles(cast.enemyUnits(), "target");
  cast.performSkillAnimation({0, cast.actor.side() == kBattleSideA ? -0.85 : 0.85, 2}, "skill1");
  co_await cast.at(700);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  for (Unit* enemy : cast.enemyUnits())
    cast.applyHPMultiDamage(*enemy, cast.evalDamage(self, cast.loadUnit(*enemy)), {{0, 0.3}, {433, 0.3}, {867, 0.4}});
}

// --- passive skills for team battles

struct TeamBuff {
  const char* name;
  Attribute attribute;
  double value;
  const char* tag;
};
constexpr TeamBuff kTeamBuffs[] = {{"SK_TeamBattle_1", attr::atkrate, 0.2, "ATKUP"},
                                   {"SK_TeamBattle_2", attr::defrate, 0.2, "DEFUP"},
                                   {"SK_TeamBattle_3", attr::effectrate, 0.1, "ATKUP"},
                                   {"SK_TeamBattle_4", attr::effectstrg, 0.2, "ATKUP"}};
constexpr double kWholeBattle = 999999;

void applyTeamBuff(Reaction& run, const TeamBuff& buff) {
  run.applyBuff(run.actor, {.duration = kWholeBattle, .tags = {"BUFF", buff.tag}},
                {numericEffect(+buff.attribute, buff.value * (1 + run.loadUnit(run.actor).effectstrg))});
}

/// Makes the actor's critical hits more likely the fewer fighters are left on its side.
void raiseCriticalRateByLosses(Reaction& run) {
  constexpr double kCriticalRates[] = {0.55, 0.55, 0.45, 0.35, 0.25};
  const std::size_t left = std::min<std::size_t>(4, run.friendUnits().size());
  run.dispelBuff(run.actor, "TEAMCRIT");
  run.applyBuff(run.actor, {.duration = kWholeBattle, .tags = {"BUFF", "ATKUP", "TEAMCRIT"}},
                {numericEffect(+attr::critrate, kCriticalRates[left] * (1 + run.loadUnit(run.actor).effectstrg))});
}

void shieldOwner(Reaction& run) {
  const UnitSnapshot self = run.loadUnit(run.actor);
  run.applyBuff(
      run.actor,
      {.display = {"Shield"}, .times = endCombo(2, ofRivalSide(run.actor)), .tags = {"BUFF", "DEFUP", "SHIELD"}},
      {effect::shieldEffect(self.hp * 0.2 * (1 + self.effectstrg))});
}

}  // namespace

void defineMonsterSkills(SkillIndex& skills) {
  skills.one("SK_M012_A1", 967, runAway).inPlace();
  skills.one("SK_M002_A1", 967, snap);
  for (const int number : {1, 2})
    skills.one("SK_M007_A" + std::to_string(number), 1400,
               [line = "M007_A" + std::to_string(number) + "_SPEAK"](Cast& cast) {
                 return braveInCompany(cast, line.c_str());
               });
  skills.one("SK_M007_A1_FLEE", 1400, sayAndLeave).inPlace();
  skills.one("SK_M011_A1", 867, everybodyAtOnce);

  for (const TeamBuff& buff : kTeamBuffs)
    skills.passive(buff.name, Trigger::SelfEnter, [&buff](Reaction& run) { applyTeamBuff(run, buff); });
  skills.passive("SK_TeamBattle_5", Trigger::SelfEnter, raiseCriticalRateByLosses)
      .triggeredBy(Trigger::UnitsDied, raiseCriticalRateByLosses);
  skills.passive("SK_TeamBattle_6", Trigger::SelfEnter, shieldOwner);
}

}  // namespace qel
