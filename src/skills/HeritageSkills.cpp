#include "skills/Passives.h"

// Passive skills that the heritage halls give to a side. Each hall has a mask, DRAGON, WOLF, BEAR or TURTLE, in one of
// two forms. The skills strengthen the whole side whenever a fighter enters; those of the second form also heal.

namespace qel {
namespace {

// Milliseconds: longer than any battle.
constexpr double kForGood = 999999;

/// Gives a buff that lasts for the rest of the battle and replaces an earlier one of the same group.
void applyLasting(Run& run, Unit& unit, const std::string& group, const std::vector<OptionalEffect>& effects) {
  run.applyBuff(unit, {.duration = kForGood, .group = "Heritage" + group, .limit = 1}, effects);
}

/// The first form of a mask: `own` are the attributes that it raises besides attack and defence, by `usual` if the
/// skill's row has no number.
struct FirstForm {
  const char* mask;
  std::vector<Attribute> own;
  double usual = 0.1;
};
const FirstForm kFirstForms[] = {
    {"DRAGON", {attr::effectstrg}},
    {"WOLF", {attr::card1Unhurt, attr::card2Unhurt, attr::card3Unhurt}},
    {"BEAR", {attr::critrate}, 0.08},
    {"TURTLE", {attr::blockrate}},
};

void applyFirstForm(Reaction& run, const FirstForm& form) {
  const std::string mask = form.mask;
  std::vector<OptionalEffect> own;
  for (const Attribute& attribute : form.own)
    own.push_back(numericEffect(+attribute, run.arg("CommonFactor3", form.usual)));
  for (Unit* unit : run.friendUnits()) {
    applyLasting(run, *unit, mask + "a", {numericEffect(+attr::atkrate, run.arg("CommonFactor1", 0.1))});
    applyLasting(run, *unit, mask + "b", {numericEffect(+attr::defrate, run.arg("CommonFactor2", 0.05))});
    applyLasting(run, *unit, mask + "c", own);
  }
}

/// Heals units by a share of their health, and raises their full health and defence. `own` are the attributes that the
/// mask raises besides.
void applySecondForm(Reaction& run, const std::vector<Unit*>& units, const std::string& group,
                     const std::vector<Attribute>& own, double usual = 0.06) {
  const double health = run.arg("CommonFactor1", 0.08);
  std::vector<OptionalEffect> effects{numericEffect(+attr::maxHpRate, health),
                                      numericEffect(+attr::defrate, run.arg("CommonFactor2", 0.03))};
  for (const Attribute& attribute : own) effects.push_back(numericEffect(+attribute, run.arg("CommonFactor3", usual)));
  for (Unit* unit : units) {
    run.applyHPRecovery(*unit, run.loadUnit(*unit).maxHp * health);
    applyLasting(run, *unit, group, effects);
  }
}

}  // namespace

void defineHeritageSkills(SkillIndex& skills) {
  for (const FirstForm& form : kFirstForms)
    skills.passive(std::string("SK_Heritage_") + form.mask, Trigger::UnitsEnter,
                   [&form](Reaction& run) { applyFirstForm(run, form); });

  skills.passive("SK_Heritage_DRAGON2", Trigger::UnitsEnter,
                 [](Reaction& run) { applySecondForm(run, run.friendUnits(), "DRAGON2a", {attr::uneffectrate}); });
  skills.passive("SK_Heritage_WOLF2", Trigger::UnitsEnter,
                 [](Reaction& run) { applySecondForm(run, run.friendUnits(), "WOLF2a", {attr::uncritrate}); });
  skills.passive("SK_Heritage_BEAR2", Trigger::UnitsEnter, [](Reaction& run) {
    applySecondForm(run, run.friendUnits(!frontRow), "BEAR2c2", {});
    applySecondForm(run, run.friendUnits(frontRow), "BEAR2c2", {attr::unhurtrate});
  });
  skills.passive("SK_Heritage_TURTLE2", Trigger::UnitsEnter, [](Reaction& run) {
    applySecondForm(run, run.friendUnits(), "TURTLE2c2", {attr::shieldRate, attr::becuredrate}, 0.08);
  });
}

}  // namespace qel
