#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

#include "qel/battle/core/Buff.h"
#include "qel/battle/core/BuffEffects.h"
#include "qel/battle/core/Damage.h"

namespace qel {

/// The run to a target, and the cut-in before a unique skill; milliseconds.
inline constexpr double kRunTime = rules::kRunTime;
inline constexpr double kCutInTime = rules::kCutInTime;

/// A number of a fighter that buffs may change.
struct Attribute {
  const char* name;
};
namespace attr {
#define X(name, initial, whole) inline constexpr Attribute name{#name};
QEL_FIGHT_ATTRIBUTES(X)
#undef X
inline constexpr Attribute maxHp{"maxHp"}, maxHpRate{"maxHpRate"}, rageRate{"rageRate"}, taunt{"taunt"};
inline constexpr Attribute card1Hurt{"skillhurt.card1"}, card2Hurt{"skillhurt.card2"}, card3Hurt{"skillhurt.card3"};
inline constexpr Attribute uniqueHurt{"skillhurt.unique"}, uniqueUnhurt{"skillunhurt.unique"};
inline constexpr Attribute shieldRate{"$shieldrate"};
}  // namespace attr

inline Damage& operator*=(Damage& damage, double factor) { return damage = damage * factor; }

/// A hit lands `at` milliseconds after the strike and carries that share of its damage.
struct Hit {
  double at;
  double share;
};
using Hits = std::vector<Hit>;
/// Equal shares at these moments.
inline Hits evenly(std::initializer_list<double> moments) {
  Hits hits;
  for (const double moment : moments) hits.push_back({moment, 1.0 / static_cast<double>(moments.size())});
  return hits;
}

/// After how many of which events a buff ends.
struct Until {
  int times = 0;
  std::optional<BuffTiming::What> event;
  BuffTimingFilter filter;
};
/// The side has ended so many combos.
Until combosOf(int side, int times);
/// That fighter has acted once.
Until acts(const Unit& unit);
/// Anybody of the side has acted once.
Until anyActsOf(int side);
/// The side has ended its combo, or somebody has used a unique skill before.
Until uniqueOrComboOf(int side);

/// A buff as skills tell it. With neither time nor `until` it stays until it is dispelled or replaced.
struct BuffWords {
  std::vector<std::string> display;  // what the scene shows
  double lasts = 0;                  // milliseconds
  Until until;
  std::string group;  // members end together
  int limit = 0;      // most members of the group; the oldest go
  std::vector<std::string> tags;
};

/// One effect of a buff. The same one may go into several buffs.
class EffectWord {
 public:
  EffectWord(effect::Effect effect) : _effect(std::move(effect)) {}
  effect::Effect make() const { return _effect->clone(); }

 private:
  std::shared_ptr<const BuffEffect> _effect;
};
EffectWord raise(const Attribute& attribute, double value);
EffectWord lower(const Attribute& attribute, double value);
inline EffectWord onlyShown() { return effect::none(); }
inline EffectWord extraLives(int lives) { return effect::neverDie(lives); }
inline EffectWord damageImmunity() { return effect::damageImmunity(); }
inline EffectWord hurtsEvery(double interval, std::string_view kind, double amount) {
  return effect::periodHpDamage(kind, amount, interval);
}
inline EffectWord healsEvery(double interval, std::string_view kind, double amount) {
  return effect::periodHpRecovery(kind, amount, interval);
}

}  // namespace qel
