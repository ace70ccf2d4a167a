#pragma once

#include <string>

#include "config/Rows.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// A cut that a piece of equipment goes through, finer than the one before.
struct EquipStepRow {
  static const RowKind kTable;
  std::string id, type, nextQuality;
  int quality = 0;
  // The "+1" behind a piece's name.
  int qualityLevel = 0;
  // Up to which it can be sewn.
  int level = 0;
  // That it asks for.
  int playerLevelLimit = 0;
  // For the next one.
  Amounts itemList;
  // {attribute: [at this cut, more for each level]}
  Value equipAttr;
  Value diamond;
  COLUMNS(id, type, nextQuality, quality, qualityLevel, level, playerLevelLimit, itemList, equipAttr, diamond)
};

}  // namespace qel
