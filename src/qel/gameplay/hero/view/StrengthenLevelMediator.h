#pragma once

#include "qel/gameplay/hero/controller/ExpBar.h"
#include "qel/gameplay/hero/controller/HeroFeeding.h"
#include "qel/gameplay/hero/view/HeroPage.h"

namespace qel {

class EatItemWidget;
class HeroAttrWidget;

/// The page on which a hero drinks cocoa. Everything moves at once; what was drunk is sent when the shelf changes, when
/// something is bought, and when the player turns to something else.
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
  void showShelf(bool special);
  void followFeeding();
  /// Shows where cocoa waits for a hero that could reach a new level, and the way to more of it.
  void setNews(bool hasNews);
  void showLevel(bool hasRisen);
  void showBar();
  void showHint();
  void onDrunk(Node& tile, const std::string& itemId);

  HeroFeeding _feeding{world()};
  ExpBar _bar;
  HeroAttrWidget* _attributes = nullptr;
  EatItemWidget* _normal = nullptr;
  EatItemWidget* _special = nullptr;
  // When one flew to the hero.
  double _lastCup = 0;
};

}  // namespace qel
