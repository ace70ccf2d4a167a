#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"

namespace qel {

/// What raising the limits of a piece's refined numbers would do now, and what it costs. The server rolls how far each
/// limit rises.
struct RefineLimitOffer {
  struct Limit {
    std::string attrType;
    EquipRefineAttrShowType showType = EquipRefineAttrShowType::kNormal;
    // The refined number, and the highest that refining can reach now.
    double number = 0, limit = 0;
    // By how much a raise lifts the limit; 0 when it can't be raised now.
    double leastRaise = 0, mostRaise = 0;
    // The limit can't be raised any further at the piece's quality.
    bool isHighest = false;
    // The number doesn't count since growth of the piece was taken back, so its limit can't be raised.
    bool isRebornLocked = false;
  };
  // The refined slots that the piece's stars have opened.
  std::vector<Limit> limits;

  // The price of one raise, also when none is possible now.
  Amounts costs;

  // Why no limit can be raised now. Unsaved: the last raise was neither saved nor thrown away. RebornLock: a number is
  // locked. NothingToRaise: all limits are at their highest, or nothing was refined.
  enum class Refusal { None, Unsaved, RebornLock, NothingToRaise };
  Refusal refusal = Refusal::None;

  // Limits can be raised, but not even the best refining would reach one of these as it is.
  bool isEarly = false;

  static RefineLimitOffer of(World& world, const HeroEquip& equip);
};

}  // namespace qel
