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
  int qualityLevel = 0;      // the "+1" behind a piece's name
  int level = 0;             // up to which it can be sewn
  int playerLevelLimit = 0;  // that it asks for
  Amounts itemList;          // for the next one
  Value equipAttr;           // {attribute: [at this cut, more for each level]}
  Value diamond;
  COLUMNS(id, type, nextQuality, quality, qualityLevel, level, playerLevelLimit, itemList, equipAttr, diamond)
};

}  // namespace qel
