#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/collection/controller/CollectionSystem.h"

namespace qel {

/// The pages of the Scrapbook, in the order of their tabs.
enum class CollectionTab { kPicture = 1, kCharacter = 2, kFiles = 3, kMemory = 4 };

/// Without a tab it opens where something waits.
struct ShowCollection {
  int tabType = 0;
  FIELDS(tabType)
};
inline constexpr View<ShowCollection> kCollectionMainView{"CollectionMainView"};

/// What the Scrapbook keeps of one hero.
struct CharacterFavor {
  std::string heroId;
  int tabType = 1;
  FIELDS(heroId, tabType)
};
inline constexpr View<CharacterFavor> kCharacterFavorView{"CharacterFavorView"};
/// Where Treats are had for other goods.
inline constexpr Popup<> kCollectionFoodExchangeView{"CollectionFoodExchangeView"};

}  // namespace qel
