#pragma once

#include <string>
#include <vector>

#include "config/Rows.h"

namespace qel {

/// A row of "Skill". SkillPrototype tells what the skill does at a level, in numbers and in words.
struct SkillRow {
  static const RowKind kTable;
  std::string id, name, desc, desc_short, zeroDesc;
  // The text key for what a broken potential adds to the skill.
  std::string breakDesc;
  // "SKILL", "UNIQUE" or "PASSIVE"
  std::string type;
  std::string heroId, uniqueSkill, comboType, actions, zeroActions;
  std::string icon, image, skillPic, sign;
  // The hero's animation, how the hero enters the stage, and the effect of a hit.
  std::string anima, enterance, enterancePicName, hitEffect;
  int cost = 0, quality = 0;
  Value args, attrEffect, levelUpDesc, specialEffect;
  // Flags of the heroes that the skill helps, for skills of mask halls.
  std::vector<std::string> heritageTag;
  COLUMNS(id, name, desc, desc_short, zeroDesc, breakDesc, type, heroId, uniqueSkill, comboType, actions, zeroActions,
          icon, image, skillPic, sign, anima, enterance, enterancePicName, hitEffect, cost, quality, args, attrEffect,
          levelUpDesc, specialEffect, heritageTag)
};

}  // namespace qel
