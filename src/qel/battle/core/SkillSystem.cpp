/*
 * Chooses the skill system that a battle runs on: a PlainSkillSystem.
 */
#include "qel/battle/core/SkillSystem.h"

#include "qel/battle/core/PlainSkillSystem.h"

namespace qel {

std::unique_ptr<SkillSystem> makeSkillSystem(BattleContext& battle) {
  return std::make_unique<PlainSkillSystem>(battle);
}

}  // namespace qel
