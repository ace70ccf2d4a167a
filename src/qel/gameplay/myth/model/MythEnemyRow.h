#pragma once

#include <string>

#include "config/Rows.h"

namespace qel {

/// A row of "MythEnemy": a fighter on the Moth Map, for the player or against him.
struct MythEnemyRow {
  static const RowKind kTable;
  std::string id, name, battleModel, roleDesc, type, sect;
  // inheritHero is the player's own hero whose strength the fighter inherits; inheritFlags is the hero as which he
  // counts.
  std::string inheritHero, inheritFlags;
  int level = 0, star = 0, quality = 10, rarity = 0, sex = 0;
  double attack = 0, defence = 0, hp = 0;
  double atkRate = 0, defRate = 0, critRate = 0, uncritRate = 0, critStrg = 0, blockRate = 0, unblockRate = 0,
         blockStrg = 0, effectRate = 0, uneffectRate = 0, effectStrg = 0, hurtRate = 0, unhurtRate = 0, beCuredRate = 0,
         absorption = 0, reflection = 0, atkWeaken = 0, defWeaken = 0, undeadRate = 0, rageBase = 0;
  Value flags, rageRules, enemyAI, aiComboChance;
  std::string normalSkill, uniqueSkill, uniqueAwakenSkill, debutSkill;
  std::vector<std::string> skill, passiveSkill;
  COLUMNS(id, name, battleModel, roleDesc, type, sect, inheritHero, inheritFlags, level, star, quality, rarity, sex,
          attack, defence, hp, atkRate, defRate, critRate, uncritRate, critStrg, blockRate, unblockRate, blockStrg,
          effectRate, uneffectRate, effectStrg, hurtRate, unhurtRate, beCuredRate, absorption, reflection, atkWeaken,
          defWeaken, undeadRate, rageBase, flags, rageRules, enemyAI, aiComboChance, normalSkill, uniqueSkill,
          uniqueAwakenSkill, debutSkill, skill, passiveSkill)
};

}  // namespace qel
