#include "qel/battle/core/skill/SkillKit.h"

// What a combo earns when its costs match a recipe: one moment of help for the side that played it. Most give something
// more once the record's factor is above the ordinary.

namespace qel {
namespace {

const std::vector<std::string> kAttackUp{"BUFF", "ATKUP"};
const std::vector<std::string> kDefenceUp{"BUFF", "DEFUP"};
const std::vector<std::string> kDefenceDown{"DEBUFF", "DEFDOWN"};

/// The record's number, and how much stronger the actor's effects are.
struct Combo {
  double factor;
  double strength;
  Combo(const Run& run, double usual)
      : factor(run.arg("comboFactor1", usual)), strength(1 + run.loadUnit(run.actor).effectstrg) {}
  double value() const { return factor * strength; }
};

void buffAll(Run& run, const std::vector<Unit*>& units, const BuffWords& words,
             std::initializer_list<EffectWord> effects) {
  for (Unit* unit : units) run.applyBuff(*unit, words, effects);
}

/// All cards of the side hurt more until its combo ends.
Steps strongerCards(Run& run) {
  const double value = Combo(run, 0.6).value();
  buffAll(run, run.friendUnits(),
          {.display = {"AtkUp"}, .times = endCombo(1, ofActorSide(run.actor)), .tags = kAttackUp},
          {numericEffect(+attr::card1Hurt, value), numericEffect(+attr::card2Hurt, value),
           numericEffect(+attr::card3Hurt, value)});
  return {};
}

Steps strongerSmallCard(Run& run) {
  const Combo combo(run, 1);
  run.applyBuff(run.actor, {.display = {"AtkUp"}, .times = acted(1, ofActorSide(run.actor)), .tags = kAttackUp},
                {numericEffect(+attr::card1Hurt, combo.value())});
  if (combo.factor > 1)
    buffAll(run, run.friendUnits(),
            {.display = {"AtkUp"}, .times = endCombo(1, ofActorSide(run.actor)), .tags = kAttackUp},
            {numericEffect(+attr::defweaken, combo.value())});
  return {};
}

Steps strongerBigCard(Run& run) {
  const Combo combo(run, 1);
  run.applyBuff(run.actor, {.display = {"AtkUp"}, .times = acted(1, ofActorSide(run.actor)), .tags = kAttackUp},
                {numericEffect(+attr::card3Hurt, combo.value())});
  if (combo.factor > 1)
    buffAll(run, run.enemyUnits(), {.display = {"DefDown"}, .duration = 32000, .tags = kDefenceDown},
            {numericEffect(-attr::defrate, 0.05 * combo.strength)});
  return {};
}

/// Three steps of one buff for the next unique skill. Each takes the place of the step before it.
void strongerUnique(Run& run, const Combo& combo, const char* step, const char* before) {
  for (Unit* unit : run.friendUnits()) {
    if (before) run.dispelBuff(*unit, before);
    run.applyBuff(*unit,
                  {.display = {"AtkUp"},
                   .times = acted(1, ofActionType(SkillKind::Unique)) || endCombo(1, ofActorSide(run.actor)),
                   .tags = {"BUFF", "ATKUP", step}},
                  {numericEffect(+attr::uniqueHurt, combo.value())});
  }
}

Steps strongerUnique1(Run& run) {
  strongerUnique(run, Combo(run, 0.4), "COMBOHURT1", nullptr);
  return {};
}

Steps strongerUnique2(Run& run) {
  const Combo combo(run, 0.7);
  strongerUnique(run, combo, "COMBOHURT2", "COMBOHURT1");
  if (combo.factor > 0.7)
    buffAll(run, run.enemyUnits(), {.display = {"AtkDown"}, .duration = 32000, .tags = {"DEBUFF", "AtkDOWN"}},
            {numericEffect(-attr::uniqueHurt, 0.1 * combo.strength)});
  return {};
}

Steps strongerUnique3(Run& run) {
  const Combo combo(run, 0.8);
  strongerUnique(run, combo, "COMBOHURT3", "COMBOHURT2");
  if (combo.factor > 1)
    buffAll(run, run.friendUnits(), {.display = {"DefUp"}, .duration = 32000, .tags = kDefenceDown},
            {numericEffect(+attr::uniqueUnhurt, 0.05 * combo.strength)});
  return {};
}

Steps flairForOne(Run& run) {
  run.applyRP(run.actor, run.arg("comboFactor1", 160));
  return {};
}

Steps flairForAll(Run& run) {
  const Combo combo(run, 100);
  for (Unit* unit : run.friendUnits()) run.applyRP(*unit, combo.factor);
  if (combo.factor > 100)
    buffAll(run, run.enemyUnits(), {.duration = 10000, .tags = kDefenceDown},
            {numericEffect(-attr::rageRate, 0.2 * combo.strength)});
  return {};
}

Steps weakerStar(Run& run) {
  const double value = Combo(run, 0.3).value();
  buffAll(run, slice(sortBy(run.enemyUnits(), '>', &UnitSnapshot::atk), 1, 1),
          {.display = {"AtkDown"}, .duration = 32000, .tags = kDefenceDown}, {numericEffect(-attr::atkrate, value)});
  return {};
}

Steps dizzyStar(Run& run) {
  const Combo combo(run, 0.2);
  for (Unit* star : slice(sortBy(run.enemyUnits(), '>', &UnitSnapshot::atk), 1, 1))
    if (run.probTest(run.evalProbValue1(*star, combo.factor))) applyBuffDaze(run, *star);
  const double weaker = run.arg("comboFactor2", 0.08) * combo.strength;
  for (Unit* enemy : run.enemyUnits()) {
    run.applyBuff(*enemy, {.display = {"AtkDown"}, .duration = 32000, .tags = {"DEBUFF", "ATKDOWN"}},
                  {numericEffect(-attr::atkrate, weaker)});
    if (combo.factor > 0.2)
      run.applyBuff(*enemy, {.display = {"CritRateDown"}, .duration = 32000, .tags = {"DEBUFF", "ATKDOWN"}},
                    {numericEffect(-attr::critrate, 0.2 * combo.strength)});
  }
  return {};
}

Steps stolenEnergy(Run& run) {
  const std::vector<Unit*> enemies = run.enemyUnits();
  if (enemies.empty()) return {};
  const Combo combo(run, 2);
  const double amount = combo.factor * 1000 * (1 + 0.5 * (combo.strength - 1));
  run.decreaseEnergy(enemies.front()->owner(), amount);
  run.delayIncreaseEnergy(500, run.actor.owner(), amount);
  run.showCollectEnergy();
  return {};
}

Steps fasterEnergy(Run& run) {
  const std::vector<Unit*> enemies = run.enemyUnits();
  if (enemies.empty()) return {};
  const double faster = run.arg("comboFactor1", 0.3);
  const std::vector<std::string> tags{"BUFF", "DEFUP", "UNDEFINED"};
  run.applyBuff(run.actor.owner(), {.duration = 16000, .tags = tags}, {offsetEnergySpeedRate(faster)});
  if (faster > 0.3)
    run.applyBuff(enemies.front()->owner(), {.duration = 8000, .tags = tags},
                  {offsetEnergySpeedRate(run.arg("comboFactor2", -0.12))});
  return {};
}

/// Heals a part of full health and stops bleeding; a strong one also takes one ailment off somebody.
Steps soup(Run& run, std::vector<Unit*> guests, double usual, const char* ailment) {
  const double factor = run.arg("comboFactor1", usual);
  for (Unit* guest : guests) {
    const UnitSnapshot hungry = run.loadUnit(*guest);
    run.applyHPRecovery(*guest, hungry.maxHp * factor * (1 + hungry.becuredrate));
    run.dispel(*guest, "BLEEDING");
  }
  if (factor > usual)
    for (Unit* patient : run.randomN(1, run.friendUnits(hasBuff(ailment)))) run.dispel(*patient, ailment, 1);
  return {};
}

Steps soupForOne(Run& run) {
  return soup(run, slice(sortBy(run.friendUnits(), '<', &UnitSnapshot::hpRatio), 1, 1), 0.15, "DEBUFF");
}
Steps soupForTwo(Run& run) {
  return soup(run, slice(sortBy(run.friendUnits(), '<', &UnitSnapshot::hpRatio), 1, 2), 0.1, "DOT");
}
Steps soupForAll(Run& run) { return soup(run, run.friendUnits(), 0.05, "CONTROL"); }

Steps feast(Run& run) {
  const double heals = run.arg("comboFactor1", 0.01), strengthens = run.arg("comboFactor2", 0.1);
  for (Unit* guest : run.friendUnits()) {
    const UnitSnapshot own = run.loadUnit(*guest);
    const double strength = 1 + own.effectstrg;
    run.applyBuff(*guest, {.display = {"AtkUp"}, .duration = 80000, .tags = kAttackUp},
                  {numericEffect(+attr::atkrate, strengthens * strength)});
    run.applyBuff(*guest, {.display = {"DefUp"}, .duration = 80000, .tags = kDefenceUp},
                  {numericEffect(+attr::defrate, strengthens * strength)});
    run.applyBuff(*guest, {.duration = 80000, .tags = {"BUFF", "HOT"}},
                  {periodHPRecover("COMBOOEFFECT", own.maxHp * heals * strength * (1 + own.becuredrate), 4000)});
    if (heals <= 0.01) continue;
    run.applyBuff(*guest, {.display = {"CritRateUp"}, .duration = 80000, .tags = kAttackUp},
                  {numericEffect(+attr::critrate, 0.08 * strength)});
    run.applyBuff(*guest, {.display = {"BlockRateUp"}, .duration = 80000, .tags = kDefenceUp},
                  {numericEffect(+attr::blockrate, 0.08 * strength)});
  }
  return {};
}

}  // namespace

void defineComboEffects(SkillIndex& skills) {
  const RunSteps effects[] = {strongerCards,   strongerSmallCard, strongerBigCard, strongerUnique1,
                              strongerUnique2, strongerUnique3,   flairForOne,     flairForAll,
                              weakerStar,      dizzyStar,         stolenEnergy,    fasterEnergy,
                              soupForOne,      soupForTwo,        soupForAll,      feast};
  int number = 0;
  for (const RunSteps& effect : effects) {
    ++number;
    skills.effect(std::string("ComboEffect_Trigger_00") + (number < 10 ? "0" : "") + std::to_string(number), effect);
  }
}

}  // namespace qel
