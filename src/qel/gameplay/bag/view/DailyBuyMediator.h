#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"

namespace qel {

class CostWidget;

/// What all popups have in common that sell something for diamonds, a few times a day: what it gives, what the next one
/// costs, how many are left, and who may buy more.
class DailyBuyMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

 protected:
  struct Ware {
    std::string currency;
    const char* title;
    // The constant with the buys a day, by the player's level as a patron.
    const char* mostByPatron;
    // All that are left today can be bought at once.
    bool inSeries;
  };
  void open(Ware ware);
  virtual void refresh();

  BagSystem& _bag = get<BagSystem>();

 private:
  virtual Purchases::Offer offer(int times) const = 0;
  virtual void buy(int times) = 0;
  /// Says what stands in the way, or leads to more diamonds.
  void tryToBuy(int times);

  Ware _ware;
  CostWidget* _price = nullptr;
  CostWidget* _priceOfAll = nullptr;
};

}  // namespace qel
