#pragma once

#include "qel/battle/core/skill/SkillKit.h"

/// What the skills of club bosses share. Each boss has two skills that resemble those of a hero: the card
/// ClubBoss_H001_A3, and the unique skill ClubBoss_H001_A4 with a cut-in. Most of their buffs last for 32 seconds.
namespace qel {

/// The factor by which effect strength makes a fighter's buffs stronger.
inline double effectStrength(const UnitSnapshot& self) { return 1 + self.effectstrg; }

/// Gives the fighter a buff that raises or lowers one attribute. With a `group`, which is also a tag, the buff replaces
/// the fighter's earlier buff of that group. With the duration 0 it lasts until it is replaced.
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

/// Hits one fighter, with `extra` damage on top. 2 draws.
inline void strike(Cast& cast, const UnitSnapshot& self, const UnitSnapshot& enemy, Unit& unit, const Hits& hits,
                   double extra = 0) {
  Damage damage = cast.evalDamage(self, enemy);
  damage.value += extra;
  cast.applyHPMultiDamage(unit, damage, hits);
}
inline void strike(Cast& cast, const UnitSnapshot& self, Unit& unit, const Hits& hits, double extra = 0) {
  strike(cast, self, cast.loadUnit(unit), unit, hits, extra);
}

// A single hit without delay.
inline const Hits kAtOnce{{0, 1}};
/// Hits at these moments. Each does this share of the damage, and the last one all the rest.
inline Hits restWithLast(double share, std::initializer_list<double> moments) {
  Hits hits;
  for (const double moment : moments) hits.push_back({moment, share});
  hits.back().share = 1 - share * static_cast<double>(hits.size() - 1);
  return hits;
}

/// The enemies in the target's column: those in the front row, and those behind. If the column has only one enemy
/// (`alone`), it counts as in front.
struct Column {
  std::vector<Unit*> front, behind;
  bool alone;
};
inline Column columnOfTarget(const Cast& cast) {
  const Selector column = colOf(cast.target);
  if (std::vector<Unit*> all = cast.enemyUnits(column); all.size() == 1) return {std::move(all), {}, true};
  return {cast.enemyUnits(column && frontRow), cast.enemyUnits(column && !frontRow), false};
}
/// Gives the enemies in the target's column their roles for the battle scene: "target1" in front, "target2" behind.
inline void assignColumnRoles(Cast& cast) {
  const Column column = columnOfTarget(cast);
  cast.assignRoles(column.front, "target1");
  cast.assignRoles(column.alone ? column.front : column.behind, "target2");
}

}  // namespace qel
