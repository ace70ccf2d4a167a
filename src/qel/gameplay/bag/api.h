#pragma once

#include <string>
#include <vector>

#include "qel/base/View.h"

namespace qel {

/// What the player owns, on a tab of BagItemShowType; 0 is all of it.
struct ShowBag {
  int showType = 0;
  FIELDS(showType)
};
inline constexpr View<ShowBag> kBagView{"bagView"};

/// How many of an item to sell, to use, or to turn into crystals.
struct UseMany {
  enum class Kind { kForSell = 1, kForUse = 2, kEssence = 3 };
  Kind selectType = Kind::kEssence;
  std::string entryId;
  FIELDS(selectType, entryId)
};
inline constexpr Popup<UseMany> kBagBatchUseSellView{"BagBatchUseSellView"};
inline constexpr Popup<UseMany> kBagHeroSoulResolveView{"BagHeroSoulResolveView"};

/// A box from which the player takes one thing of several.
struct ChooseFromBox {
  std::string itemId;
  FIELDS(itemId)
};
inline constexpr Popup<ChooseFromBox> kBoxSelectTipView{"BoxSelectTipView"};

/// Pieces of an item that become something whole, or something better.
struct CombineItem {
  std::string id;
  FIELDS(id)
};
inline constexpr Popup<CombineItem> kItemBatchCombineView{"ItemBatchCombineView"};

/// More stamina, or more gold, for diamonds: a few times a day.
inline constexpr Popup<> kBuyEnergyView{"buyEnergyView"};
inline constexpr Popup<> kBuyGoldView{"buyGoldView"};

/// What a purchase of gold brought. Each buy of the series has its factor.
struct GoldSuccess {
  int times = 1;
  std::vector<int> critMap;
  // Of one plain buy.
  double gold = 0;
  FIELDS(times, critMap, gold)
};
inline constexpr Popup<GoldSuccess> kBuyGoldSuccView{"buyGoldSuccView"};

}  // namespace qel
