/*
 * Gives skill systems a default duration and an effect runner that does nothing, and builds the
 * plain system for a battle.
 */
#include "qel/battle/core/BattleSkillSystem.h"

#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/PlainSkillSystem.h"

namespace qel {

// Only a unique skill lasts longer, by the cut-in time.
double BattleSkillSystem::duration(const Unit&, SkillKind kind) const {
  return rules::kPlainDuration + (kind == SkillKind::Unique ? rules::kCutInTime : 0);
}

void BattleSkillSystem::runEffect(std::string_view, const Value&, Unit&) {}

std::unique_ptr<BattleSkillSystem> makeSkillSystem(BattleContext& battle) {
  return std::make_unique<PlainSkillSystem>(battle);
}

}  // namespace qel
