#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

#include "qel/battle/core/Buff.h"
#include "qel/battle/core/BuffEffects.h"
#include "qel/battle/core/Damage.h"

namespace qel {

/// How many milliseconds the run to a target takes, and the cut-in before a unique skill.
inline constexpr double kRunTime = rules::kRunTime;
inline constexpr double kCutInTime = rules::kCutInTime;

/// The name of an attribute that buffs may change, for Unit::attribute().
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

/// One of several hits of an attack: it comes `at` milliseconds after the first moment, and does that share of the
/// damage.
struct Hit {
  double at;
  double share;
};
using Hits = std::vector<Hit>;
/// Hits at these moments, all with the same share of the damage.
inline Hits evenly(std::initializer_list<double> moments) {
  Hits hits;
  for (const double moment : moments) hits.push_back({moment, 1.0 / static_cast<double>(moments.size())});
  return hits;
}

/// Filters for the events that a buff counts: actions of that fighter, events of the entity's own side or of its
/// rivals, actions with that kind of skill.
EventFilter ofActor(const Unit& unit);
EventFilter ofActorSide(const BattleEntity& entity);
EventFilter ofRivalSide(const BattleEntity& entity);
EventFilter ofActionType(SkillKind kind);

/// A buff lasts for that many actions or ended combos: endCombo(2, ofRivalSide(cast.actor)) is until the actor's rivals
/// have ended two combos.
inline BuffTimes acted(int value, EventFilter filter) { return {value, CountedEvent::Acted, std::move(filter)}; }
inline BuffTimes endCombo(int value, EventFilter filter) { return {value, CountedEvent::EndCombo, std::move(filter)}; }
/// A buff lasts until the fighter's side has acted. While the fighter itself acts, only its own action counts: skills of
/// a side overlap, and a teammate's that began earlier may end before the fighter hits.
BuffTimes nextAct(const Unit& unit);
/// The buff counts the events of `a` and of `b`, and ends after as many as `a` says.
BuffTimes operator||(BuffTimes a, BuffTimes b);

/// An attribute with a sign: numericEffect(+attr::atkrate, 0.1) raises it, numericEffect(-attr::defrate, 0.1) lowers
/// it.
struct SignedAttribute {
  char sign;
  Attribute attribute;
};
constexpr SignedAttribute operator+(const Attribute& attribute) { return {'+', attribute}; }
constexpr SignedAttribute operator-(const Attribute& attribute) { return {'-', attribute}; }
OptionalEffect numericEffect(const SignedAttribute& attribute, double value);

}  // namespace qel
