#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/collection/view/CollectionViews.h"

namespace qel {

class CountSliderWidget;
class GrowthCostsWidget;

/// Sells rare foods for diamonds, a few a day.
class CollectionSuperFoodBuyMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OneFood& data);

 private:
  void refresh();
  void onClickBuy();
  std::string _foodId;
  CountSliderWidget* _count = nullptr;
  GrowthCostsWidget* _costs = nullptr;
};

}  // namespace qel
