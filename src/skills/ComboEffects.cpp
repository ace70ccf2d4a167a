#include "qel/battle/core/skill/SkillKit.h"

// The effects of combo recipes, which help the side that has played the combo. Most do something more if the factor in
// the skill's row is above a threshold. Each effect has a second version with "Food" in its id, whose thresholds are
// higher. The Food version also gives the side buffs without an effect, by which other skills recognize it.

namespace qel {
namespace {

const std::vector<std::string> kAttackUp{"BUFF", "ATKUP"};
const std::vector<std::string> kDefenceUp{"BUFF", "DEFUP"};
const std::vector<std::string> kDefenceDown{"DEBUFF", "DEFDOWN"};

/// How strong a combo effect is. `factor` is the number from the skill's row, `strength` the factor of the actor's
/// effect strength.
struct Combo {
  // True for the version with "Food" in its id.
  bool food;
  double factor;
  // The factor is above the threshold, so the effect does something more.
  bool strong;
  double strength;
  double value() const { return factor * strength; }
};

void buffAll(Run& run, const std::vector<Unit*>& units, const BuffConfig& config,
             const std::vector<OptionalEffect>& effects) {
  for (Unit* unit : units) run.applyBuff(*unit, config, effects);
}

/// All cards of the side do more damage until its combo ends.
void strongerCards(Run& run, const Combo& combo) {
  const double value = combo.value();
  buffAll(run, run.friendUnits(),
          {.display = {"AtkUp"}, .times = endCombo(1, ofActorSide(run.actor)), .tags = kAttackUp},
          {numericEffect(+attr::card1Hurt, value), numericEffect(+attr::card2Hurt, value),
           numericEffect(+attr::card3Hurt, value)});
}

void strongerSmallCard(Run& run, const Combo& combo) {
  run.applyBuff(run.actor, {.display = {"AtkUp"}, .times = nextAct(run.actor), .tags = kAttackUp},
                {numericEffect(+attr::card1Hurt, combo.value())});
  if (combo.strong)
    buffAll(run, run.friendUnits(),
            {.display = {"AtkUp"}, .times = endCombo(1, ofActorSide(run.actor)), .tags = kAttackUp},
            {numericEffect(+attr::defweaken, combo.value())});
}

void strongerBigCard(Run& run, const Combo& combo) {
  run.applyBuff(run.actor, {.display = {"AtkUp"}, .times = nextAct(run.actor), .tags = kAttackUp},
                {numericEffect(+attr::card3Hurt, combo.value())});
  if (combo.strong)
    buffAll(run, run.enemyUnits(), {.display = {"DefDown"}, .duration = 32000, .tags = kDefenceDown},
            {numericEffect(-attr::defrate, 0.05 * combo.strength)});
}

BuffConfig forNextUnique(const Run& run, std::vector<std::string> tags) {
  return {.display = {"AtkUp"},
          .times = acted(1, ofActionType(SkillKind::Unique)) || endCombo(1, ofActorSide(run.actor)),
          .tags = std::move(tags)};
}

/// Makes the next unique skill stronger. There are three such buffs, by their tags: `step` is the new one, which
/// replaces `before`.
void strongerUnique(Run& run, const Combo& combo, const char* step, const char* before) {
  for (Unit* unit : run.friendUnits()) {
    if (before) run.dispelBuff(*unit, before);
    run.applyBuff(*unit, forNextUnique(run, {"BUFF", "ATKUP", step}),
                  {numericEffect(+attr::uniqueHurt, combo.value())});
  }
}

void strongerUnique1(Run& run, const Combo& combo) { strongerUnique(run, combo, "COMBOHURT1", nullptr); }

void strongerUnique2(Run& run, const Combo& combo) {
  strongerUnique(run, combo, "COMBOHURT2", "COMBOHURT1");
  if (combo.strong)
    buffAll(run, run.enemyUnits(), {.display = {"AtkDown"}, .duration = 32000, .tags = {"DEBUFF", "AtkDOWN"}},
            {numericEffect(-attr::uniqueHurt, 0.1 * combo.strength)});
}

void strongerUnique3(Run& run, const Combo& combo) {
  strongerUnique(run, combo, "COMBOHURT3", "COMBOHURT2");
  if (combo.strong)
    buffAll(run, run.friendUnits(), {.display = {"DefUp"}, .duration = 32000, .tags = kDefenceDown},
            {numericEffect(+attr::uniqueUnhurt, 0.05 * combo.strength)});
}

void rageForOne(Run& run, const Combo& combo) { run.applyRP(run.actor, combo.factor); }

void rageForAll(Run& run, const Combo& combo) {
  for (Unit* unit : run.friendUnits()) run.applyRP(*unit, combo.factor);
  if (combo.strong)
    buffAll(run, run.enemyUnits(), {.duration = 10000, .tags = kDefenceDown},
            {numericEffect(-attr::rageRate, 0.2 * combo.strength)});
}

void weakenStrongest(Run& run, const Combo& combo) {
  buffAll(run, slice(sortBy(run.enemyUnits(), '>', &UnitSnapshot::atk), 1, 1),
          {.display = {"AtkDown"}, .duration = 32000, .tags = kDefenceDown},
          {numericEffect(-attr::atkrate, combo.value())});
}

void dazeStrongest(Run& run, const Combo& combo) {
  for (Unit* strongest : slice(sortBy(run.enemyUnits(), '>', &UnitSnapshot::atk), 1, 1))
    if (run.probTest(run.evalProbValue1(*strongest, combo.factor))) applyBuffDaze(run, *strongest);
  const double weaker = run.arg("comboFactor2", 0.08) * combo.strength;
  for (Unit* enemy : run.enemyUnits()) {
    run.applyBuff(*enemy, {.display = {"AtkDown"}, .duration = 32000, .tags = {"DEBUFF", "ATKDOWN"}},
                  {numericEffect(-attr::atkrate, weaker)});
    if (combo.strong)
      run.applyBuff(*enemy, {.display = {"CritRateDown"}, .duration = 32000, .tags = {"DEBUFF", "ATKDOWN"}},
                    {numericEffect(-attr::critrate, 0.2 * combo.strength)});
  }
}

void stealEnergy(Run& run, const Combo& combo) {
  const std::vector<Unit*> enemies = run.enemyUnits();
  if (enemies.empty()) return;
  const double amount = combo.factor * 1000 * (1 + 0.5 * (combo.strength - 1));
  run.decreaseEnergy(enemies.front()->owner(), amount);
  run.delayIncreaseEnergy(500, run.actor.owner(), amount);
  run.showCollectEnergy();
}

void fasterEnergy(Run& run, const Combo& combo) {
  const std::vector<Unit*> enemies = run.enemyUnits();
  if (enemies.empty()) return;
  const std::vector<std::string> tags{"BUFF", "DEFUP", "UNDEFINED"};
  run.applyBuff(run.actor.owner(), {.duration = 16000, .tags = tags}, {offsetEnergySpeedRate(combo.factor)});
  if (combo.strong)
    run.applyBuff(enemies.front()->owner(), {.duration = 8000, .tags = tags},
                  {offsetEnergySpeedRate(run.arg("comboFactor2", -0.12))});
}

/// Heals a part of the fighters' full health, and stops their bleeding. With `usesHealingRate` the attribute
/// `becuredrate` counts. A strong combo also removes one buff with the tag `ailment` from a random fighter of the side.
void heal(Run& run, const Combo& combo, const std::vector<Unit*>& units, bool usesHealingRate, const char* ailment) {
  for (Unit* unit : units) {
    const UnitSnapshot before = run.loadUnit(*unit);
    run.applyHPRecovery(*unit, before.maxHp * combo.factor * (usesHealingRate ? 1 + before.becuredrate : 1));
    run.dispel(*unit, "BLEEDING");
  }
  if (combo.strong)
    for (Unit* unit : run.randomN(1, run.friendUnits(hasBuff(ailment)))) run.dispel(*unit, ailment, 1);
}
std::vector<Unit*> weakestOf(const Run& run, int count) {
  return slice(sortBy(run.friendUnits(), '<', &UnitSnapshot::hpRatio), 1, count);
}

void healOne(Run& run, const Combo& combo) { heal(run, combo, weakestOf(run, 1), true, "DEBUFF"); }
void healTwo(Run& run, const Combo& combo) { heal(run, combo, weakestOf(run, 2), !combo.food, "DOT"); }
void healAll(Run& run, const Combo& combo) { heal(run, combo, run.friendUnits(), !combo.food, "CONTROL"); }

void strengthenAndHealAll(Run& run, const Combo& combo) {
  const double strengthens = run.arg("comboFactor2", 0.1);
  for (Unit* unit : run.friendUnits()) {
    const UnitSnapshot own = run.loadUnit(*unit);
    const double strength = 1 + own.effectstrg;
    run.applyBuff(*unit, {.display = {"AtkUp"}, .duration = 80000, .tags = kAttackUp},
                  {numericEffect(+attr::atkrate, strengthens * strength)});
    run.applyBuff(*unit, {.display = {"DefUp"}, .duration = 80000, .tags = kDefenceUp},
                  {numericEffect(+attr::defrate, strengthens * strength)});
    run.applyBuff(*unit, {.duration = 80000, .tags = {"BUFF", "HOT"}},
                  {periodHPRecover("COMBOOEFFECT", own.maxHp * combo.factor * strength * (1 + own.becuredrate), 4000)});
    if (!combo.strong) continue;
    run.applyBuff(*unit, {.display = {"CritRateUp"}, .duration = 80000, .tags = kAttackUp},
                  {numericEffect(+attr::critrate, 0.08 * strength)});
    run.applyBuff(*unit, {.display = {"BlockRateUp"}, .duration = 80000, .tags = kDefenceUp},
                  {numericEffect(+attr::blockrate, 0.08 * strength)});
  }
}

/// What the Food version of an effect does in addition.
enum class Marks {
  // Gives the side a buff without an effect, by which other skills recognize the Food version. So do all others.
  Plain,
  // Like Plain, but only if the effect is strong.
  PlainIfStrong,
  // Gives a second buff without an effect.
  Second,
  // Makes the next unique skill stronger for fighters with a certain buff of another skill.
  UniqueExtra,
  // Gives the front row shields, once for each fighter with a certain buff of another skill.
  FrontShield,
  // UniqueExtra and FrontShield.
  Both,
};

// Milliseconds: longer than any battle.
constexpr double kWholeBattle = 999999;

/// Gives each fighter in the front row a shield. An attribute of `carrier` tells the shield's share of full health.
void shieldFront(Run& run, const Unit& carrier) {
  const double rate = run.loadUnit(carrier).custom("$I101rate");
  for (Unit* unit : run.friendUnits(frontRow))
    run.applyBuff(*unit, {.display = {"Shield"}, .duration = kWholeBattle, .tags = {"BUFF", "SHIELD"}},
                  {shieldEffect(run.loadUnit(*unit).maxHp * rate)});
}

void leaveMarks(Run& run, Marks marks) {
  for (Unit* unit : run.friendUnits()) {
    run.applyBuff(*unit, {.times = acted(1, ofRivalSide(run.actor)), .tags = {"I095STAR3"}}, {statusEffect()});
    if (marks == Marks::Second)
      run.applyBuff(*unit, {.duration = kWholeBattle, .tags = {"I097STAR3"}}, {statusEffect()});
    if ((marks == Marks::UniqueExtra || marks == Marks::Both) && run.countBuffs(*unit, "I096STAR3") > 0)
      run.applyBuff(*unit, forNextUnique(run, kAttackUp), {numericEffect(+attr::uniqueHurt, 0.1)});
    if ((marks == Marks::FrontShield || marks == Marks::Both) && run.countBuffs(*unit, "I100STAR5") > 0)
      shieldFront(run, *unit);
  }
}

/// The effect of one combo recipe.
struct Recipe {
  void (*play)(Run&, const Combo&);
  // The factor if the skill's row has none.
  double defaultFactor;
  // The effect does something more if the factor is above this threshold.
  double threshold;
  // The threshold of the Food version.
  double foodThreshold;
  Marks marks = Marks::Plain;
};
// The threshold of an effect that never does anything more.
constexpr double kNever = std::numeric_limits<double>::infinity();
constexpr Recipe kRecipes[] = {
    {strongerCards, 0.6, kNever, kNever},
    {strongerSmallCard, 1, 1, 3},
    {strongerBigCard, 1, 1, 3, Marks::FrontShield},
    {strongerUnique1, 0.4, kNever, kNever, Marks::UniqueExtra},
    {strongerUnique2, 0.7, 0.7, 2.1, Marks::UniqueExtra},
    {strongerUnique3, 0.8, 1, 3, Marks::Both},
    {rageForOne, 160, kNever, kNever, Marks::Second},
    {rageForAll, 100, 100, 300, Marks::PlainIfStrong},
    {weakenStrongest, 0.3, kNever, kNever},
    {dazeStrongest, 0.2, 0.2, 0.6, Marks::FrontShield},
    {stealEnergy, 2, kNever, kNever},
    {fasterEnergy, 0.3, 0.3, 0.9, Marks::FrontShield},
    {healOne, 0.15, 0.15, 0.45},
    {healTwo, 0.1, 0.1, 0.3},
    {healAll, 0.05, 0.05, 0.15},
    {strengthenAndHealAll, 0.01, 0.01, 0.03, Marks::FrontShield},
};

Steps play(Run& run, const Recipe& recipe, bool food) {
  const double factor = run.arg("comboFactor1", recipe.defaultFactor);
  const Combo combo{food, factor, factor > (food ? recipe.foodThreshold : recipe.threshold),
                    1 + run.loadUnit(run.actor).effectstrg};
  recipe.play(run, combo);
  if (food && (combo.strong || recipe.marks != Marks::PlainIfStrong)) leaveMarks(run, recipe.marks);
  return {};
}

}  // namespace

void defineComboEffects(SkillIndex& skills) {
  int number = 0;
  for (const Recipe& recipe : kRecipes) {
    ++number;
    const std::string digits = (number < 10 ? "000" : "00") + std::to_string(number);
    for (const bool food : {false, true})
      skills
          .effect("ComboEffect_Trigger_" + std::string(food ? "Food_" : "") + digits,
                  [&recipe, food](Run& run) { return play(run, recipe, food); })
          .synchronized();
  }
}

}  // namespace qel
