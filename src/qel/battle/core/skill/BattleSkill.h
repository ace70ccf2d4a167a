#pragma once

#include "qel/battle/core/BattleSetup.h"
#include "qel/battle/core/Damage.h"
#include "qel/battle/core/skill/SkillIndex.h"

namespace qel {

/// A skill of one fighter: its definition, and the numbers that the fighter has for it.
class BattleSkill {
 public:
  /// Without a definition for `data.proto` the skill is a plain one of its kind, and the log says so; the battle goes
  /// on. `data` must outlive the skill.
  explicit BattleSkill(const SkillData& data);

  const SkillData& data;
  const SkillDefinition& definition;
  const DamageFactor damage;
};

}  // namespace qel
