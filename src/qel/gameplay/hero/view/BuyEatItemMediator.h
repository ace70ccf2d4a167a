#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/CountChoice.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

class CostWidget;
class CountSliderWidget;

/// Buys exp items. Before that, items already given to the hero are sent to the server.
class BuyEatItemMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const BuyEatItem& data);

 private:
  /// How many can be bought now.
  CountChoice offer() const;
  void refresh();
  void onClickBuy();
  void onBought();

  BuyEatItem _data;
  // The price of one item.
  Amount _price;
  CountSliderWidget* _amount = nullptr;
  CostWidget* _cost = nullptr;
};

}  // namespace qel
