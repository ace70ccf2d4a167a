#pragma once

#include "qel/gameplay/collection/api.h"

namespace qel {

// The pages of the Scrapbook and its popups. Nobody else opens them.
inline constexpr View<> kCollectionPictureView{"CollectionPictureView"};
inline constexpr View<> kCollectionCharacterView{"CollectionCharacterView"};
inline constexpr View<> kCollectionFileView{"CollectionFileView"};
inline constexpr View<> kCollectionMemoryView{"CollectionMemoryView"};

struct FoodMake {
  std::string heroId, phaseId;
  FIELDS(heroId, phaseId)
};
inline constexpr View<FoodMake> kFoodMakePopView{"FoodMakePopView"};

struct OneFood {
  std::string itemId;
  int needNum = 1;
  FIELDS(itemId, needNum)
};
inline constexpr View<OneFood> kCollectionFoodExchangeSelectView{"CollectionFoodExchangeSelectView"};
inline constexpr View<OneFood> kCollectionSuperFoodBuyView{"CollectionSuperFoodBuyView"};

/// Prizes for the stars of a team.
struct ShowRewardTips {
  std::string groupId;
  FIELDS(groupId)
};
inline constexpr View<ShowRewardTips> kCollectionRewardTipsView{"CollectionRewardTipsView"};

}  // namespace qel
