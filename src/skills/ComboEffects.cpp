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
      : factor(run.factor("comboFactor1", usual)), strength(1 + run.snapshot(run.actor).effectstrg) {}
  double value() const { return factor * strength; }
};

void buffAll(Run& run, const std::vector<Unit*>& units, const BuffWords& words,
             std::initializer_list<EffectWord> effects) {
  for (Unit* unit : units) run.buff(*unit, words, effects);
}

/// All cards of the side hurt more until its combo ends.
Steps strongerCards(Run& run) {
  const double value = Combo(run, 0.6).value();
  buffAll(run, run.friends(), {.display = {"AtkUp"}, .until = run.ownCombos(1), .tags = kAttackUp},
          {raise(attr::card1Hurt, value), raise(attr::card2Hurt, value), raise(attr::card3Hurt, value)});
  return {};
}

Steps strongerSmallCard(Run& run) {
  const Combo combo(run, 1);
  run.buff(run.actor, {.display = {"AtkUp"}, .until = run.ownSideActs(), .tags = kAttackUp},
           {raise(attr::card1Hurt, combo.value())});
  if (combo.factor > 1)
    buffAll(run, run.friends(), {.display = {"AtkUp"}, .until = run.ownCombos(1), .tags = kAttackUp},
            {raise(attr::defweaken, combo.value())});
  return {};
}

Steps strongerBigCard(Run& run) {
  const Combo combo(run, 1);
  run.buff(run.actor, {.display = {"AtkUp"}, .until = run.ownSideActs(), .tags = kAttackUp},
           {raise(attr::card3Hurt, combo.value())});
  if (combo.factor > 1)
    buffAll(run, run.enemies(), {.display = {"DefDown"}, .lasts = 32000, .tags = kDefenceDown},
            {lower(attr::defrate, 0.05 * combo.strength)});
  return {};
}

/// Three steps of one buff for the next unique skill. Each takes the place of the step before it.
void strongerUnique(Run& run, const Combo& combo, const char* step, const char* before) {
  for (Unit* unit : run.friends()) {
    if (before) run.dispel(*unit, before);
    run.buff(*unit, {.display = {"AtkUp"}, .until = uniqueOrComboOf(run.actor.side()), .tags = {"BUFF", "ATKUP", step}},
             {raise(attr::uniqueHurt, combo.value())});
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
    buffAll(run, run.enemies(), {.display = {"AtkDown"}, .lasts = 32000, .tags = {"DEBUFF", "AtkDOWN"}},
            {lower(attr::uniqueHurt, 0.1 * combo.strength)});
  return {};
}

Steps strongerUnique3(Run& run) {
  const Combo combo(run, 0.8);
  strongerUnique(run, combo, "COMBOHURT3", "COMBOHURT2");
  if (combo.factor > 1)
    buffAll(run, run.friends(), {.display = {"DefUp"}, .lasts = 32000, .tags = kDefenceDown},
            {raise(attr::uniqueUnhurt, 0.05 * combo.strength)});
  return {};
}

Steps flairForOne(Run& run) {
  run.giveRage(run.actor, run.factor("comboFactor1", 160));
  return {};
}

Steps flairForAll(Run& run) {
  const Combo combo(run, 100);
  for (Unit* unit : run.friends()) run.giveRage(*unit, combo.factor);
  if (combo.factor > 100)
    buffAll(run, run.enemies(), {.lasts = 10000, .tags = kDefenceDown}, {lower(attr::rageRate, 0.2 * combo.strength)});
  return {};
}

Steps weakerStar(Run& run) {
  const double value = Combo(run, 0.3).value();
  buffAll(run, first(1, byAttack(run.enemies())), {.display = {"AtkDown"}, .lasts = 32000, .tags = kDefenceDown},
          {lower(attr::atkrate, value)});
  return {};
}

Steps dizzyStar(Run& run) {
  const Combo combo(run, 0.2);
  for (Unit* star : first(1, byAttack(run.enemies())))
    if (run.affects(*star, combo.factor)) daze(run, *star);
  const double weaker = run.factor("comboFactor2", 0.08) * combo.strength;
  for (Unit* enemy : run.enemies()) {
    run.buff(*enemy, {.display = {"AtkDown"}, .lasts = 32000, .tags = {"DEBUFF", "ATKDOWN"}},
             {lower(attr::atkrate, weaker)});
    if (combo.factor > 0.2)
      run.buff(*enemy, {.display = {"CritRateDown"}, .lasts = 32000, .tags = {"DEBUFF", "ATKDOWN"}},
               {lower(attr::critrate, 0.2 * combo.strength)});
  }
  return {};
}

Steps stolenEnergy(Run& run) {
  const std::vector<Unit*> enemies = run.enemies();
  if (enemies.empty()) return {};
  const Combo combo(run, 2);
  const double amount = combo.factor * 1000 * (1 + 0.5 * (combo.strength - 1));
  run.takeEnergy(*enemies.front(), amount);
  run.giveEnergy(amount, 500);
  run.showEnergyGain();
  return {};
}

Steps fasterEnergy(Run& run) {
  const std::vector<Unit*> enemies = run.enemies();
  if (enemies.empty()) return {};
  const double faster = run.factor("comboFactor1", 0.3);
  const std::vector<std::string> tags{"BUFF", "DEFUP", "UNDEFINED"};
  run.buffPlayer(run.actor, {.lasts = 16000, .tags = tags}, effect::energySpeed(faster));
  if (faster > 0.3)
    run.buffPlayer(*enemies.front(), {.lasts = 8000, .tags = tags},
                   effect::energySpeed(run.factor("comboFactor2", -0.12)));
  return {};
}

/// Heals a part of full health and stops bleeding; a strong one also takes one ailment off somebody.
Steps soup(Run& run, std::vector<Unit*> guests, double usual, const char* ailment) {
  const double factor = run.factor("comboFactor1", usual);
  for (Unit* guest : guests) {
    const UnitSnapshot hungry = run.snapshot(*guest);
    run.heal(*guest, hungry.maxHp * factor * (1 + hungry.becuredrate));
    run.strip(*guest, "BLEEDING");
  }
  if (factor > usual)
    for (Unit* patient : run.pick(1, run.friends(carrying(ailment)))) run.strip(*patient, ailment, 1);
  return {};
}

Steps soupForOne(Run& run) { return soup(run, first(1, byHealth(run.friends())), 0.15, "DEBUFF"); }
Steps soupForTwo(Run& run) { return soup(run, first(2, byHealth(run.friends())), 0.1, "DOT"); }
Steps soupForAll(Run& run) { return soup(run, run.friends(), 0.05, "CONTROL"); }

Steps feast(Run& run) {
  const double heals = run.factor("comboFactor1", 0.01), strengthens = run.factor("comboFactor2", 0.1);
  for (Unit* guest : run.friends()) {
    const UnitSnapshot own = run.snapshot(*guest);
    const double strength = 1 + own.effectstrg;
    run.buff(*guest, {.display = {"AtkUp"}, .lasts = 80000, .tags = kAttackUp},
             {raise(attr::atkrate, strengthens * strength)});
    run.buff(*guest, {.display = {"DefUp"}, .lasts = 80000, .tags = kDefenceUp},
             {raise(attr::defrate, strengthens * strength)});
    run.buff(*guest, {.lasts = 80000, .tags = {"BUFF", "HOT"}},
             {healsEvery(4000, "COMBOOEFFECT", own.maxHp * heals * strength * (1 + own.becuredrate))});
    if (heals <= 0.01) continue;
    run.buff(*guest, {.display = {"CritRateUp"}, .lasts = 80000, .tags = kAttackUp},
             {raise(attr::critrate, 0.08 * strength)});
    run.buff(*guest, {.display = {"BlockRateUp"}, .lasts = 80000, .tags = kDefenceUp},
             {raise(attr::blockrate, 0.08 * strength)});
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
  for (const RunSteps effect : effects) {
    ++number;
    skills.effect(std::string("ComboEffect_Trigger_00") + (number < 10 ? "0" : "") + std::to_string(number), effect);
  }
}

}  // namespace qel
