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
  /// Asked before each deed: one tap buys or drinks one, also when the finger twitches.
  bool isDoubleTap();

  BagSystem& _bag = get<BagSystem>();

 private:
  virtual Purchases::Offer offer(int times) const = 0;
  virtual void buy(int times) = 0;
  /// Says what stands in the way, or leads to more diamonds.
  void tryToBuy(int times);

  Ware _ware;
  // Seconds of the client's clock.
  double _tapped = -1;
  CostWidget* _price = nullptr;
  CostWidget* _priceOfAll = nullptr;
};

}  // namespace qel
