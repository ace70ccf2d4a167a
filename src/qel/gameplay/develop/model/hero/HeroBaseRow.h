#pragma once

#include <string>

#include "config/Rows.h"

namespace qel {

/// A row of "HeroBase": what a hero is before any growth. HeroPrototype and Hero tell what the hero can do.
struct HeroBaseRow {
  static const RowKind kTable;
  std::string id, name, roleDesc, shortDesc, heroSource, namePic, battleModel, cardFrame;
  // HeroType and SectType
  std::string type, sectType;
  int sex = 0;
  // 11 to 14. Effects may raise it for a hero that the player owns.
  int rarity = 0;
  int baseStar = 1, baseQuality = 10;
  // The hero's pieces, and how many of them make the hero.
  std::string itemId;
  int combineCost = 0;
  // 1 for heroes that players can get, 0 for all others.
  int ifHidden = 0;
  double baseAttack = 0, baseDefence = 0, baseHp = 0, attackFactor = 0, defenceFactor = 0, hpFactor = 0;
  double critRate = 0, blockRate = 0;
  Value restrainAttr, flags, rageRules, innerAttr;
  std::string normalSkill, uniqueSkill, banter, debutSkill, starSkill, haloSkill;
  Value skill, passiveSkill, skillUnlockStar, soul, relationList;
  COLUMNS(id, name, roleDesc, shortDesc, heroSource, namePic, battleModel, cardFrame, type, sectType, sex, rarity,
          baseStar, baseQuality, itemId, combineCost, ifHidden, baseAttack, baseDefence, baseHp, attackFactor,
          defenceFactor, hpFactor, critRate, blockRate, restrainAttr, flags, rageRules, innerAttr, normalSkill,
          uniqueSkill, banter, debutSkill, starSkill, haloSkill, skill, passiveSkill, skillUnlockStar, soul,
          relationList)
};

}  // namespace qel
