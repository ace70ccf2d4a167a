/*
 * Keeps a hero id and a tab as the whole state of the screen, so linkParameters() can write both
 * into a CharacterFavor that is enough to open it again. Returning to the screen runs refresh().
 */
#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/collection/view/CollectionViews.h"

namespace qel {

class Figure;

/// The collection's screen about one hero, with tabs for its foods, secrets and stories.
class CharacterFavorMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const CharacterFavor& data);
  void resumeWithData(const Payload&) override { refresh(); }
  Value linkParameters() const override { return writeFields(CharacterFavor{_heroId, static_cast<int>(_tab)}); }

 private:
  enum class Tab { kFoods = 1, kSecrets, kStories };
  // Looked up on each call and dereferenced unchecked, so _heroId must name a hero the collection
  // has.
  const HeroCollectionState& hero() const { return *get<CollectionSystem>().getCollection().getHeroState(_heroId); }
  void refresh();
  void showFoods(Node& list);
  void showTexts(Node& list, bool secrets);
  void say(const Value& lines);
  void onFoodMade();

  std::string _heroId;
  Tab _tab = Tab::kFoods;
  Figure* _figure = nullptr;
};

}  // namespace qel
