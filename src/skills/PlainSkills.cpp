#include "qel/battle/core/skill/SkillKit.h"

// Plain skills: one hit on the target, its row, its column or all enemies, with the numbers of the skill's row. Many
// monsters and regular attacks use them, and every skill whose definition is missing.

namespace qel {
namespace {

/// Whom a plain skill hits: the number `reach` in the skill's row.
enum Reach { kTarget, kRow, kColumn, kEverybody };

std::vector<Unit*> reached(Cast& cast) {
  switch (static_cast<Reach>(static_cast<int>(cast.arg("reach", kTarget)))) {
    case kRow:
      return cast.enemyUnits(rowOf(cast.target));
    case kColumn:
      return cast.enemyUnits(colOf(cast.target));
    case kEverybody:
      return cast.enemyUnits();
    default:
      return {&cast.target};
  }
}

Steps strikeOnce(Cast& cast, std::string_view animation, double moment) {
  cast.assignRoles(reached(cast), "target");
  cast.runTo(cast.target, {-0.7, 0}, animation);
  co_await cast.at(moment);
  for (Unit* enemy : reached(cast)) cast.applyHPDamage(*enemy, cast.evalDamage(*enemy));
}

Steps attack(Cast& cast) { return strikeOnce(cast, "skill1", rules::kHitTime - kRunTime); }
Steps card(Cast& cast) { return strikeOnce(cast, "skill2", rules::kHitTime - kRunTime); }
Steps unique(Cast& cast) { return strikeOnce(cast, "skill4", 800); }

}  // namespace

void definePlainSkills(SkillIndex& skills) {
  skills.one("PLAIN_ATTACK", rules::kPlainDuration - kRunTime, attack);
  skills.one("PLAIN_CARD", 1000, card);
  skills.one("PLAIN_UNIQUE", 1500, unique).cutIn("1#");
  skills.effect("DO_NOTHING", [](Run&) { return Steps(); });
}

}  // namespace qel
