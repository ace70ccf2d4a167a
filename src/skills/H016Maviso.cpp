#include "qel/battle/core/skill/SkillKit.h"

// Maviso, the prompter. By chance he uses his last card once more after a skill, with 30% of its damage: this is called
// an echo. His unique skill silences enemies.

namespace qel {
namespace {

// The tag of a buff that Maviso has while a card is an echo.
constexpr const char* kEcho = "EXECSKILL";
constexpr const char* kCards[] = {"CARD1", "CARD2", "CARD3"};

bool isEcho(const Cast& cast) { return cast.countBuffs(cast.actor, kEcho) > 0; }
double echoFactor(bool echo) { return echo ? 0.3 : 1; }

void rememberCard(Cast& cast, int card) {
  cast.applyBuff(cast.actor, {.group = "SelvoraCards", .limit = 1, .tags = {kCards[card - 1]}}, {statusEffect()});
}

std::optional<SkillKind> lastCard(const Cast& cast) {
  for (int card = 1; card <= 3; ++card)
    if (cast.countBuffs(cast.actor, kCards[card - 1])) return cardKind(card);
  return std::nullopt;
}

void startEcho(Cast& cast) {
  cast.applyBuff(cast.actor, {.group = kEcho, .limit = 1, .tags = {kEcho}}, {statusEffect()});
}

/// The chance to silence an enemy, which grows with the energy of Maviso's player. In battles against the computer it
/// is higher, and each call also brings energy.
double silenceChance(Cast& cast) {
  const double chance = cast.arg("chance", 0.2) + std::min(cast.getEnergy(cast.actor.owner()) * 0.02, 0.16);
  if (!cast.isBattleForPVE()) return chance;
  cast.increaseEnergy(cast.actor.owner(), 1000 * (1 + cast.loadUnit(cast.actor).effectstrg));
  return chance + 0.1;
}

/// Hits the target.
Steps firstCue(Cast& cast) {
  cast.approach({-0.7, 0}, "skill1");
  const bool echo = isEcho(cast);
  co_await cast.at(166);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target) * echoFactor(echo), {{0, 0.3}, {600, 0.7}});
  if (!echo) {
    rememberCard(cast, 1);
    co_return;
  }
  cast.dispelBuff(cast.actor, kEcho);
  // The skill that started the echo waits for the end of this animation.
  co_await cast.after(1633);
}

/// Hits the target, gives rage, and may repeat Maviso's last card.
Steps secondCue(Cast& cast) {
  cast.approach({-1.2, 0}, "skill2");
  const bool echo = isEcho(cast);
  co_await cast.at(433);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, cast.loadUnit(cast.target)) * echoFactor(echo),
                          {{0, 0.4}, {567, 0.6}});
  cast.applyRP(cast.actor, cast.arg("rage", 100));
  if (cast.levelZero()) co_return;
  std::optional<SkillKind> again;
  if (echo) {
    cast.dispelBuff(cast.actor, kEcho);
  } else {
    if (cast.probTest(cast.evalProbValue1(cast.actor, cast.arg("chance", 0.2))) && self.rarity >= 13)
      again = lastCard(cast);
    if (again) startEcho(cast);
    rememberCard(cast, 2);
  }
  co_await cast.after(934);
  if (again) cast.execActiveSkill(cast.actor, *again);
}

/// Removes one helpful buff from the target, or from a random enemy if the target has none.
void dispelEnemysBuff(Cast& cast) {
  if (cast.countBuffs(cast.target, "BUFF")) {
    cast.dispel(cast.target, "BUFF", 1);
    return;
  }
  for (Unit* enemy : cast.randomN(1, cast.enemyUnits(hasBuff("BUFF")))) cast.dispel(*enemy, "BUFF", 1);
}

/// Hits the target, may take a helpful buff from an enemy, and may repeat Maviso's last card.
Steps stolenLine(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  const bool echo = isEcho(cast);
  co_await cast.at(167);
  if (!cast.levelZero() && cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.2))))
    dispelEnemysBuff(cast);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, cast.loadUnit(cast.target)) * echoFactor(echo),
                          {{0, 0.3}, {433, 0.6}, {867, 0.1}});
  std::optional<SkillKind> again;
  if (echo && !cast.levelZero()) {
    cast.dispelBuff(cast.actor, kEcho);
  } else if (!cast.levelZero()) {
    if (cast.probTest(cast.evalProbValue1(cast.actor, cast.arg("chance", 0.2)))) again = lastCard(cast);
    if (again)
      startEcho(cast);
    else if (self.rarity > 12)
      cast.increaseEnergy(cast.actor.owner(), 1000 * (1 + cast.loadUnit(cast.actor).effectstrg));
    rememberCard(cast, 3);
  }
  co_await cast.after(1800);
  if (again) cast.execActiveSkill(cast.actor, *again);
}

/// Hits all enemies and may silence them. At a rarity of 14 or more it repeats Maviso's last card.
Steps totalHush(Cast& cast) {
  cast.assignRoles(cast.enemyUnits(), "target");
  cast.performSkillAnimation({0, cast.actor.side() == kBattleSideA ? -0.3 : 0.3, 2}, "skill4");
  if (cast.awakened()) {
    for (Unit* enemy : cast.enemyUnits(!oneself(cast.target)))
      if (cast.probTest(cast.evalProbValue1(*enemy, 0.2))) cast.dispel(*enemy, "BUFF", 1);
    cast.dispel(cast.target, "BUFF", 1);
  }

  co_await cast.at(867);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  for (Unit* enemy : cast.enemyUnits()) {
    const Damage damage = cast.evalDamage(self, cast.loadUnit(*enemy));
    if (!cast.levelZero() && cast.probTest(cast.evalProbValue1(*enemy, silenceChance(cast))))
      applyBuffSilence(cast, *enemy);
    cast.applyHPDamage(*enemy, damage);
  }
  if (cast.levelZero()) co_return;
  const std::optional<SkillKind> again = self.rarity >= 14 ? lastCard(cast) : std::nullopt;
  if (again) startEcho(cast);
  co_await cast.after(1066);
  if (again) cast.execActiveSkill(cast.actor, *again);
}

}  // namespace

void defineH016Maviso(SkillIndex& skills) {
  skills.card("SK_H016_A1", 1800 - kRunTime, firstCue);
  skills.card("SK_H016_A2", kUntilDone, secondCue);
  skills.card("SK_H016_A3", kUntilDone, stolenLine);
  skills.unique("SK_H016_A4", kUntilDone, totalHush);
}

}  // namespace qel
