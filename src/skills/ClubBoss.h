#pragma once

#include "qel/battle/core/skill/SkillKit.h"

/// Club bosses fight with skills made after those of a hero: ClubBoss_H001_A3, and ClubBoss_H001_A4 with its cut-in.
/// What theirs do to a number lasts for half a minute, however many combos end meanwhile.
namespace qel {

inline double effectStrength(const UnitSnapshot& self) { return 1 + self.effectstrg; }

/// More or less of one number. The newest of a group takes the place of the one before, and the group is a tag as well.
/// A duration of 0 lasts until then.
inline void change(Cast& cast, Unit& unit, const char* display, const SignedAttribute& attribute, double value,
                   std::vector<std::string> tags, const char* group = "", double duration = 32000) {
  const bool alone = *group != '\0';
  if (alone) tags.emplace_back(group);
  cast.applyBuff(
      unit,
      {.display = {display}, .duration = duration, .group = group, .limit = alone ? 1 : 0, .tags = std::move(tags)},
      {numericEffect(attribute, value)});
}

/// A buff that only shows, or is only counted.
inline void mark(Cast& cast, Unit& unit, const char* tag, double duration) {
  cast.applyBuff(unit, {.duration = duration, .tags = {tag}}, {statusEffect()});
}

/// One blow, harder by `extra`. 2 draws.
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
/// The same share with each hit, and all that is left with the last.
inline Hits mostWithLast(double share, std::initializer_list<double> moments) {
  Hits hits;
  for (const double moment : moments) hits.push_back({moment, share});
  hits.back().share = 1 - share * static_cast<double>(hits.size() - 1);
  return hits;
}

/// The target's column: who stands in the front row, and who behind. Whoever is alone there counts as in front.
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
