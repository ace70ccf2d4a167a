#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/collection/controller/CollectionSystem.h"

namespace qel {

/// The pages of the collection, in the order of their tabs.
enum class CollectionTab { kPicture = 1, kCharacter = 2, kFiles = 3, kMemory = 4 };

/// Opens the collection. With `tabType` 0 it opens the first page that has a red point.
struct ShowCollection {
  int tabType = 0;
  FIELDS(tabType)
};
inline constexpr View<ShowCollection> kCollectionMainView{"CollectionMainView"};

/// Opens the collection's screen about one hero.
struct CharacterFavor {
  std::string heroId;
  int tabType = 1;
  FIELDS(heroId, tabType)
};
inline constexpr View<CharacterFavor> kCharacterFavorView{"CharacterFavorView"};
/// The popup where the player exchanges other items for foods.
inline constexpr Popup<> kCollectionFoodExchangeView{"CollectionFoodExchangeView"};

}  // namespace qel
