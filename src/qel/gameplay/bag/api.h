#pragma once

#include <string>
#include <vector>

#include "qel/base/View.h"

namespace qel {

/// Opens the bag on the tab `showType`, a BagItemShowType; 0 for the first tab, which shows everything.
struct ShowBag {
  int showType = 0;
  FIELDS(showType)
};
inline constexpr View<ShowBag> kBagView{"bagView"};

/// Asks how many of an item to sell, to use, or to turn into soul essence.
struct UseMany {
  enum class Kind { kForSell = 1, kForUse = 2, kEssence = 3 };
  Kind selectType = Kind::kEssence;
  std::string entryId;
  FIELDS(selectType, entryId)
};
inline constexpr Popup<UseMany> kBagBatchUseSellView{"BagBatchUseSellView"};
inline constexpr Popup<UseMany> kBagHeroSoulResolveView{"BagHeroSoulResolveView"};

/// Opens a box of which the player chooses one reward.
struct ChooseFromBox {
  std::string itemId;
  FIELDS(itemId)
};
inline constexpr Popup<ChooseFromBox> kBoxSelectTipView{"BoxSelectTipView"};

/// Asks how many pieces of an item to combine into a whole or a better item.
struct CombineItem {
  std::string id;
  FIELDS(id)
};
inline constexpr Popup<CombineItem> kItemBatchCombineView{"ItemBatchCombineView"};

/// Popups that sell stamina or gold for diamonds, a few times a day.
inline constexpr Popup<> kBuyEnergyView{"buyEnergyView"};
inline constexpr Popup<> kBuyGoldView{"buyGoldView"};

/// The result of buying gold, once or several times. `critMap` has the factor of each purchase.
struct GoldSuccess {
  int times = 1;
  std::vector<int> critMap;
  // Gold from one purchase with factor 1.
  double gold = 0;
  FIELDS(times, critMap, gold)
};
inline constexpr Popup<GoldSuccess> kBuyGoldSuccView{"buyGoldSuccView"};

}  // namespace qel
