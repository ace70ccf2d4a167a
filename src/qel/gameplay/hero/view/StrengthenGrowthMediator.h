#pragma once

#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/hero/view/HeroPage.h"
#include "qel/gameplay/hero/view/HeroPages.h"

namespace qel {

class GrowthCostsWidget;
class HeroAttrWidget;

/// The page for a hero's stars, and also the page for quality: what the next step brings, what it costs, and one
/// button. Without enough goods, the button tells where to get them.
class StrengthenGrowthMediator : public HeroPage {
 public:
  using HeroPage::HeroPage;
  void setupView(const GrowthPage& data);
  void refreshView() override;

 private:
  void show(bool hasRisen);
  void showChange(const Hero& hero, bool hasRisen);
  void showCosts(const Hero& hero);
  std::string sectGain(const Hero& hero, int star) const;
  void showNews(const Hero& hero);
  void onClickUp();
  void onRisen(const std::string& heroId);
  GrowthStep step(const Hero& hero) const;
  /// Whether the next quality needs a level that the hero can only reach after the player's own level has risen.
  /// Special exp items in the bag count, because they lead above the player's level.
  bool waitsForPlayer(const Hero& hero) const;
  /// The quality or number of stars after the next step; 0 when there is no further step.
  int nextValue(const Hero& hero) const;

  GrowthKind _kind = GrowthKind::Star;
  std::string _shownHero;
  HeroAttrWidget* _attributes = nullptr;
  GrowthCostsWidget* _costs = nullptr;
};

}  // namespace qel
