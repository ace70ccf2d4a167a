#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/hero/controller/CountChoice.h"

namespace qel {

class CostWidget;

/// Buys cocoa. What the hero has drunk so far goes to the server before the purchase.
class BuyEatItemMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const BuyEatItem& data);

 private:
  void bindStep(const char* button, int by);
  void change(int by);
  void refresh();
  void onClickMax();
  void onClickBuy();
  void onBought();

  BuyEatItem _data;
  Amount _price;  // of one
  CountChoice _choice;
  CostWidget* _cost = nullptr;
};

}  // namespace qel
