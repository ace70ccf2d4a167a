#pragma once

#include "qel/battle/core/BattleSetup.h"
#include "qel/battle/core/Damage.h"
#include "qel/battle/core/skill/SkillIndex.h"

namespace qel {

/// A skill as one fighter has it: what it does, and with which numbers.
class BattleSkill {
 public:
  /// A name without a definition gives a plain skill of its kind and a line in the log; it never stops a battle.
  /// The data outlives it.
  explicit BattleSkill(const SkillData& data);

  const SkillData& data;
  const SkillDefinition& definition;
  const DamageFactor damage;
};

}  // namespace qel
