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

/// One invention on the drawing board: what it does now and next, and what the next level takes. Own ones and the box
/// have a price; those of the camp take as many Blueprints as the player wants to give.
class CampWarTechPopMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const CampWarTechPop& data);
  /// Too much is at stake for a tap beside it.
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 private:
  void refresh();
  /// What stands on the two papers: level 1 and the highest one at first, then now and next, at last only now.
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
  // Of the next level; of what is given, for one of the camp's.
  Amount _price;
  std::int64_t _exp = -1;
};

}  // namespace qel
