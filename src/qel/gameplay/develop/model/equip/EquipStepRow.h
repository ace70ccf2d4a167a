#pragma once

#include <string>

#include "config/Rows.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// A row of "HeroEquipQuality": a step of quality that a piece of equipment goes through.
struct EquipStepRow {
  static const RowKind kTable;
  std::string id, type, nextQuality;
  int quality = 0;
  // The "+1" behind a piece's name.
  int qualityLevel = 0;
  // The highest level at this quality.
  int level = 0;
  // The player level from which a piece may take this quality.
  int playerLevelLimit = 0;
  // The price of the next quality.
  Amounts itemList;
  // {attribute: [number at this quality, more for each level]}
  Value equipAttr;
  Value diamond;
  COLUMNS(id, type, nextQuality, quality, qualityLevel, level, playerLevelLimit, itemList, equipAttr, diamond)
};

}  // namespace qel
