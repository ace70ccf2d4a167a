#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/collection/view/CollectionViews.h"

namespace qel {

class CountSliderWidget;
class GrowthCostsWidget;

/// Exchanges other items for a food. The player chooses how many, and with the tabs how to pay.
class CollectionFoodExchangeSelectMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OneFood& data);

 private:
  void refresh();
  void onClickExchange();
  std::string _foodId;
  int _way = 1;
  CountSliderWidget* _count = nullptr;
  GrowthCostsWidget* _costs = nullptr;
};

}  // namespace qel
