#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/CountChoice.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

class CostWidget;
class CountSliderWidget;

/// Buys cocoa. What the hero has drunk so far goes to the server before the purchase.
class BuyEatItemMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const BuyEatItem& data);

 private:
  /// As many as may be bought now.
  CountChoice offer() const;
  void refresh();
  void onClickBuy();
  void onBought();

  BuyEatItem _data;
  // Of one
  Amount _price;
  CountSliderWidget* _amount = nullptr;
  CostWidget* _cost = nullptr;
};

}  // namespace qel
