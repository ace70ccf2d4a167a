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
inline constexpr Attribute card1Unhurt{"skillunhurt.card1"}, card2Unhurt{"skillunhurt.card2"};
inline constexpr Attribute card3Unhurt{"skillunhurt.card3"}, uniqueHurtVal{"skillhurtval.unique"};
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

/// Which events a buff counts.
EventFilter ofActor(const Unit& unit);
EventFilter ofActorSide(const BattleEntity& entity);
EventFilter ofRivalSide(const BattleEntity& entity);
EventFilter ofActionType(SkillKind kind);

/// How many actions, or ended combos, a buff lasts: endCombo(2, ofRivalSide(cast.actor))
inline BuffTimes acted(int value, EventFilter filter) { return {value, CountedEvent::Acted, std::move(filter)}; }
inline BuffTimes endCombo(int value, EventFilter filter) { return {value, CountedEvent::EndCombo, std::move(filter)}; }
/// Counts the events of both, up to the number of `a`.
BuffTimes operator||(BuffTimes a, BuffTimes b);

/// numericEffect(+attr::atkrate, 0.1) raises, numericEffect(-attr::defrate, 0.1) lowers.
struct SignedAttribute {
  char sign;
  Attribute attribute;
};
constexpr SignedAttribute operator+(const Attribute& attribute) { return {'+', attribute}; }
constexpr SignedAttribute operator-(const Attribute& attribute) { return {'-', attribute}; }
OptionalEffect numericEffect(const SignedAttribute& attribute, double value);

}  // namespace qel
