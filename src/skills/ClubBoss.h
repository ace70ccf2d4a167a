#pragma once

#include "qel/battle/core/skill/SkillKit.h"

/// What the skills of club bosses share. Each boss has two, made after those of a hero: ClubBoss_H001_A3, and
/// ClubBoss_H001_A4 with its cut-in. Their buffs usually last for 32 seconds, however many combos end meanwhile.
namespace qel {

inline double effectStrength(const UnitSnapshot& self) { return 1 + self.effectstrg; }

/// Raises or lowers one attribute. Within a `group` a new buff replaces the one before, and the group is a tag as well.
/// With the duration 0 the buff stays until it is replaced.
inline void changeAttribute(Cast& cast, Unit& unit, const char* display, const SignedAttribute& attribute, double value,
                            std::vector<std::string> tags, const char* group = "", double duration = 32000) {
  const bool alone = *group != '\0';
  if (alone) tags.emplace_back(group);
  cast.applyBuff(
      unit,
      {.display = {display}, .duration = duration, .group = group, .limit = alone ? 1 : 0, .tags = std::move(tags)},
      {numericEffect(attribute, value)});
}

/// A buff without an effect, which skills can count by its tag.
inline void mark(Cast& cast, Unit& unit, const char* tag, double duration) {
  cast.applyBuff(unit, {.duration = duration, .tags = {tag}}, {statusEffect()});
}

/// Strikes one unit, with `extra` damage on top. 2 draws.
inline void strike(Cast& cast, const UnitSnapshot& self, const UnitSnapshot& enemy, Unit& unit, const Hits& hits,
                   double extra = 0) {
  Damage damage = cast.evalDamage(self, enemy);
  damage.value += extra;
  cast.applyHPMultiDamage(unit, damage, hits);
}
inline void strike(Cast& cast, const UnitSnapshot& self, Unit& unit, const Hits& hits, double extra = 0) {
  strike(cast, self, cast.loadUnit(unit), unit, hits, extra);
}

inline const Hits kAtOnce{{0, 1}};
/// Gives each hit the same share, and the last one all that is left.
inline Hits restWithLast(double share, std::initializer_list<double> moments) {
  Hits hits;
  for (const double moment : moments) hits.push_back({moment, share});
  hits.back().share = 1 - share * static_cast<double>(hits.size() - 1);
  return hits;
}

/// The enemies in the target's column: in the front row, and behind. A single enemy always counts as in front.
struct Column {
  std::vector<Unit*> front, behind;
  bool alone;
};
inline Column columnOfTarget(const Cast& cast) {
  const Selector column = colOf(cast.target);
  if (std::vector<Unit*> all = cast.enemyUnits(column); all.size() == 1) return {std::move(all), {}, true};
  return {cast.enemyUnits(column && frontRow), cast.enemyUnits(column && !frontRow), false};
}
inline void assignColumnRoles(Cast& cast) {
  const Column column = columnOfTarget(cast);
  cast.assignRoles(column.front, "target1");
  cast.assignRoles(column.alone ? column.front : column.behind, "target2");
}

}  // namespace qel
