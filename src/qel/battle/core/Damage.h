#pragma once

#include "common/Random.h"
#include "qel/battle/core/FightAttributes.h"

namespace qel {

class Unit;

/// A copy of a fighter's attributes. Skills may change the copy before they compute damage; the fighter stays the same.
struct UnitSnapshot : FightValues {
  explicit UnitSnapshot(const Unit& unit);

  const Unit* unit;
  double hp, maxHp, hpRatio, shield, rp;
  int level, rarity, star;
  // Number of active potential breaks.
  int potentialBreak;
  // Teammates that have fallen since the latest wave entered.
  int fallenTeammates;
  // Whether the fighter stands behind a living teammate in the same lane.
  bool covered;

  /// The value of an attribute that only skills use, such as "$dazeduration"; 0 when nothing has set it.
  double custom(std::string_view name) const;

 private:
  std::vector<std::pair<std::string, double>> _custom;
};

/// How much damage a skill does: `p` is the share of the target's defence that counts, `k` a factor for the damage, `n`
/// an amount on top.
struct DamageFactor {
  double p = 1, k = 1, n = 0;
};

struct Damage {
  double value = 0;
  bool crit = false;
  bool block = false;
  Damage operator*(double factor) const { return {value * factor, crit, block}; }
};

/// Always draws two random numbers, for a critical hit and for a block. `combo` is the share that the combo adds.
Damage evalDamage(const UnitSnapshot& attacker, const UnitSnapshot& defender, const DamageFactor& factor,
                  SkillKind kind, double combo, Random& random);

/// How much a skill heals: `a` is a share of the healer's full health, `b` an amount on top.
struct RecoveryFactor {
  double a = 0, b = 0;
};
/// The health that a skill of `healer` gives to `healee`. Draws no random number.
double evalRecovery(const UnitSnapshot& healer, const UnitSnapshot& healee, const RecoveryFactor& factor);

/// The chance of a control effect: `value`, raised by the actor's effectrate, lowered by the target's uneffectrate.
double evalProb1(const Unit& actor, const Unit& target, double value);
/// The chance of an effect that nothing resists: `value`, kept between 0 and 1.
double evalProb2(double value);
/// Always draws one random number, even if the outcome is certain.
inline bool probTest(double chance, Random& random) { return random.rand() < chance; }

}  // namespace qel
