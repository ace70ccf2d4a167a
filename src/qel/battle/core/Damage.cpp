/*
 * Computes damage, healing and chances. A UnitSnapshot freezes a fighter's numbers, and
 * evalDamage() and evalRecovery() work on these copies. Tags are still read from the unit behind
 * the snapshot, so it must outlive the snapshot's use in evalDamage().
 */
#include "qel/battle/core/Damage.h"

#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/Unit.h"

namespace qel {

namespace {

/// The sum of a "co_" attribute's numbers for all tags that this opponent has.
double against(const std::map<std::string, double>& byTag, const Unit& opponent) {
  double sum = 0;
  for (const auto& [tag, value] : byTag)
    if (opponent.tags.has(tag)) sum += value;
  return sum;
}

// Cells of one lane differ by multiples of 3, and lower ones stand in front: cell 8 is covered by
// a living teammate on 5 or 2, but not on 7.
bool isCovered(const Unit& unit) {
  for (const Unit* other : unit.owner().fighters())
    if (other->isAlive() && other->cell() < unit.cell() && (unit.cell() - other->cell()) % 3 == 0) return true;
  return false;
}

}  // namespace

// Members are set in the order of their declaration, so `hp` and `maxHp` must stay declared before
// `hpRatio`.
UnitSnapshot::UnitSnapshot(const Unit& unit)
    : unit(&unit),
      hp(unit.health.hp),
      maxHp(unit.health.maximum()),
      hpRatio(hp / maxHp),
      shield(unit.health.shield()),
      rp(unit.rage.points()),
      level(unit.data().level),
      rarity(unit.rarity),
      star(unit.data().star),
      potentialBreak(static_cast<int>(std::ranges::count(unit.data().potentialBreaks, 1))),
      fallenTeammates(unit.owner().fallen),
      covered(isCovered(unit)) {
  unit.attributes.copyTo(*this);
  _custom.reserve(unit.customAttributes().size());
  for (const auto& [name, number] : unit.customAttributes()) _custom.emplace_back(name, number.value());
}

double UnitSnapshot::custom(std::string_view name) const {
  for (const auto& [known, value] : _custom)
    if (known == name) return value;
  return 0;
}

Damage evalDamage(const UnitSnapshot& a, const UnitSnapshot& d, const DamageFactor& factor, SkillKind kind,
                  double combo, Random& random) {
  const Unit& attacker = *a.unit;
  const Unit& defender = *d.unit;

  const double atkrate = std::max(rules::kMinAttackRate, a.atkrate + against(a.co_atkrate, defender));
  // The minimum of 1 also keeps the divisor in the damage formula above zero, as long as `p` isn't
  // negative.
  const double attack = std::max(1.0, a.atk * atkrate * (1 - d.atkweaken) - d.atkdec);
  const double defrate = std::max(0.0, d.defrate + against(d.co_defrate, attacker));
  const double defence = std::max(0.0, d.def * defrate * (1 - a.defweaken) - a.defdec);

  double hurt = a.hurtrate + against(a.co_hurtrate, defender) + a.skillhurt[kind];
  if (d.hpRatio <= a.slaythreshold) hurt += a.slayfactor;
  if (a.hpRatio <= a.fatalthreshold) hurt += a.fatalfactor;
  // The unyield bonus grows with lost health: at a quarter of full health it adds 0.75 of the
  // factor.
  hurt += a.unyieldfactor * (1 - a.hpRatio) + rules::kBonusPerFallen * a.fallenTeammates;
  const double unhurt =
      d.unhurtrate + against(d.co_unhurtrate, attacker) + d.skillunhurt[kind] + (d.covered ? rules::kCover : 0);
  // Bonuses and reductions are summed before they multiply: 0.5 against 0.2 gives 1.3, which is
  // then kept within the limits.
  const double rate = std::clamp(1 + hurt - unhurt, rules::kMinDamageFactor, rules::kMaxDamageFactor);

  const double critChance =
      a.critrate + against(a.co_critrate, defender) - d.uncritrate - against(d.co_uncritrate, attacker);
  const double blockChance = std::min(rules::kMaxBlockChance, d.blockrate + against(d.co_blockrate, attacker) -
                                                                  a.unblockrate - against(a.co_unblockrate, defender));
  Damage damage;
  // The critical hit is drawn before the block. Swapping them would change the outcome for the
  // same random sequence.
  damage.crit = probTest(critChance, random);
  damage.block = probTest(blockChance, random);
  // With k = p = 1 and n = 0, attack 100 against defence 100 gives 100 * 100 / 200 = 50. Without
  // defence it would be the full 100.
  damage.value =
      (factor.k * attack * attack / (attack + factor.p * defence) + factor.n + a.hurtval + a.skillhurtval[kind]) *
      rate * (1 + combo);
  if (damage.crit) damage.value *= std::max(1.0, rules::kCritDamage + a.critstrg);
  if (damage.block) damage.value *= 1 - std::clamp(rules::kBlockedShare + d.blockstrg, 0.0, rules::kMaxBlockedShare);
  return damage;
}

// The flat bonus comes from the healer, the rate from the healed fighter. A rate of -1 or less
// brings the result to nothing, not below.
double evalRecovery(const UnitSnapshot& healer, const UnitSnapshot& healee, const RecoveryFactor& factor) {
  return (factor.a * healer.maxHp + factor.b + healer.cureval) * std::max(0.0, 1 + healee.becuredrate);
}

double evalProb1(const Unit& actor, const Unit& target, double value) {
  return std::clamp(value * (1 + actor.attributes.effectrate.value() - target.attributes.uneffectrate.value()), 0.0,
                    1.0);
}

double evalProb2(double value) { return std::clamp(value, 0.0, 1.0); }

}  // namespace qel
