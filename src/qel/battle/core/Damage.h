#pragma once

#include "common/Random.h"
#include "qel/battle/core/FightAttributes.h"

namespace qel {

class Unit;

/// A fighter's numbers at one moment. Skills may change them before they reckon with them; the fighter stays as it is.
struct UnitSnapshot : FightValues {
  explicit UnitSnapshot(const Unit& unit);

  const Unit* unit;
  double hp, maxHp, hpRatio, shield, rp;
  int level, rarity, star;
  // How many are made.
  int potentialBreak;
  // Since its wave entered.
  int fallenTeammates;
  // Stands behind a living teammate of its lane.
  bool covered;

  /// "$dazeduration"; 0 when nothing has made it.
  double custom(std::string_view name) const;

 private:
  std::vector<std::pair<std::string, double>> _custom;
};

/// Share of the defence that counts, factor, and an amount on top: {1, 1.5, 0}.
struct DamageFactor {
  double p = 1, k = 1, n = 0;
};

struct Damage {
  double value = 0;
  bool crit = false;
  bool block = false;
  Damage operator*(double factor) const { return {value * factor, crit, block}; }
};

/// Two draws, always: critical, blocked. `combo` is the bonus that the skill's place in its combo earned.
Damage evalDamage(const UnitSnapshot& attacker, const UnitSnapshot& defender, const DamageFactor& factor,
                  SkillKind kind, double combo, Random& random);

/// Shares of the healer's full health, and an amount on top.
struct RecoveryFactor {
  double a = 0, b = 0;
};
/// No draw. Sturdy healers heal well.
double evalRecovery(const UnitSnapshot& healer, const UnitSnapshot& healee, const RecoveryFactor& factor);

/// The chance of a control effect: `value`, raised by the rate of the one and lowered by that of the other.
double evalProb1(const Unit& actor, const Unit& target, double value);
/// The same without a contest.
double evalProb2(double value);
/// One draw, also when the outcome is certain.
inline bool probTest(double chance, Random& random) { return random.rand() < chance; }

}  // namespace qel
