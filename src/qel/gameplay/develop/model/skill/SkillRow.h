#pragma once

#include <string>
#include <vector>

#include "config/Rows.h"

namespace qel {

/// A row of "Skill" as it stands. What it does at a level, and how that reads, SkillPrototype tells.
struct SkillRow {
  static const RowKind kTable;
  std::string id, name, desc, desc_short, zeroDesc;
  // What a folded Crease adds
  std::string breakDesc;
  // "SKILL", "UNIQUE" or "PASSIVE"
  std::string type;
  std::string heroId, uniqueSkill, comboType, actions, zeroActions;
  std::string icon, image, skillPic, sign;
  // How its hero moves and comes in, and which papers fly.
  std::string anima, enterance, enterancePicName, hitEffect;
  int cost = 0, quality = 0;
  Value args, attrEffect, levelUpDesc, specialEffect;
  // Of heroes whom it suits.
  std::vector<std::string> heritageTag;
  COLUMNS(id, name, desc, desc_short, zeroDesc, breakDesc, type, heroId, uniqueSkill, comboType, actions, zeroActions,
          icon, image, skillPic, sign, anima, enterance, enterancePicName, hitEffect, cost, quality, args, attrEffect,
          levelUpDesc, specialEffect, heritageTag)
};

}  // namespace qel
