#pragma once

#include <cstdint>
#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"
#include "qel/gameplay/campwar/view/CampWarViews.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class CostWidget;
class CountSliderWidget;

/// One tech, or the player's base: its effects now and at the next level, and what that level takes. The player's techs
/// and his base have a price; to the camp's techs he gives as much as he wants.
class CampWarTechPopMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const CampWarTechPop& data);
  /// Taps beside the popup don't close it.
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 private:
  void refresh();
  /// Fills the two descriptions: at first level 1 and the highest level, then the present and the next one, at the top
  /// only the present one.
  void showLevels(int level, int highest);
  std::string describe(int level) const;
  void showCamp(const CampWarTechnology& techs);
  void showLoadingBar(std::int64_t exp, std::int64_t need, std::int64_t before);
  std::string whyLocked(const CampWarTechnology& techs) const;
  void onClickLevelUp();
  void onTechLevelUpSuc();

  CampWarSystem& _system = get<CampWarSystem>();
  const CampWarGame& _game = _system.getCurrentCampWarGame();
  CampWarTechPop _data;
  CountSliderWidget* _amount = nullptr;
  CostWidget* _cost = nullptr;
  // The price of the next level; for a tech of the camp what the player wants to give.
  Amount _price;
  // The exp that the bar shows; -1 when it has to be set without an animation.
  std::int64_t _exp = -1;
};

}  // namespace qel
