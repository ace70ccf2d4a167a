#pragma once

#include "qel/gameplay/hero/controller/ExpBar.h"
#include "qel/gameplay/hero/controller/HeroFeeding.h"
#include "qel/gameplay/hero/view/HeroPage.h"

namespace qel {

class EatItemWidget;
class HeroAttrWidget;

/// The page on which the player gives exp items to a hero. Their effect is shown at once. They are sent to the server
/// when the player changes between normal and special items, buys some, or leaves the page or the hero.
class StrengthenLevelMediator : public HeroPage {
 public:
  using HeroPage::HeroPage;
  void setupView();
  void refreshView() override;
  void willBeLeft() override;
  void onRemove() override { sendChangeLevelMessage(); }

 private:
  void refreshByData();
  void sendChangeLevelMessage();
  void send(StrengCostExpItemType kind);
  void showItems(bool special);
  void followFeeding();
  /// Marks exp items when the hero could reach a new level, and shows the buttons that lead to more items.
  void setNews(bool hasNews);
  void showLevel(bool hasRisen);
  void showBar();
  void showHint();
  void onItemGiven(Node& tile, const std::string& itemId);

  HeroFeeding _feeding{world()};
  ExpBar _bar;
  HeroAttrWidget* _attributes = nullptr;
  EatItemWidget* _normal = nullptr;
  EatItemWidget* _special = nullptr;
  // When the picture of an item last flew to the hero, in seconds of the client's clock.
  double _lastFlight = 0;
};

}  // namespace qel
