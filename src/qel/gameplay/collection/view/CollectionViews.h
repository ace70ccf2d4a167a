#pragma once

#include "qel/gameplay/collection/api.h"

namespace qel {

// The pages and popups that only the collection itself opens.
inline constexpr InnerView<> kCollectionPictureView{"CollectionPictureView"};
inline constexpr InnerView<> kCollectionCharacterView{"CollectionCharacterView"};
inline constexpr InnerView<> kCollectionFileView{"CollectionFileView"};
inline constexpr InnerView<> kCollectionMemoryView{"CollectionMemoryView"};

/// Makes a food for a hero. `phaseId` is the food's row in "CollectPhase".
struct FoodMake {
  std::string heroId, phaseId;
  FIELDS(heroId, phaseId)
};
inline constexpr Popup<FoodMake> kFoodMakePopView{"FoodMakePopView"};

struct OneFood {
  std::string itemId;
  int needNum = 1;
  FIELDS(itemId, needNum)
};
inline constexpr Popup<OneFood> kCollectionFoodExchangeSelectView{"CollectionFoodExchangeSelectView"};
inline constexpr Popup<OneFood> kCollectionSuperFoodBuyView{"CollectionSuperFoodBuyView"};

/// Shows the rewards for the stars of a team.
struct ShowRewardTips {
  std::string groupId;
  FIELDS(groupId)
};
inline constexpr Popup<ShowRewardTips> kCollectionRewardTipsView{"CollectionRewardTipsView"};

}  // namespace qel
