#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"

namespace qel {

class CostWidget;

/// Base of the popups that sell stamina or gold for diamonds a few times a day. Shows what is sold, the next price, how
/// many purchases are left, and which VIP level allows more.
class DailyBuyMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

 protected:
  struct Sale {
    std::string currency;
    const char* title;
    // The key of the constant with the number of purchases a day for each VIP level.
    const char* mostByVipLevel;
    // Whether one tap can make all purchases that are left today.
    bool canBuyAll;
  };
  void open(Sale sale);
  virtual void refresh();

  BagSystem& _bag = get<BagSystem>();

 private:
  virtual Purchases::Offer offer(int times) const = 0;
  virtual void buy(int times) = 0;
  /// Buys, or tells why that is impossible. Without enough diamonds, the popup with their sources opens.
  void tryToBuy(int times);

  Sale _sale;
  CostWidget* _price = nullptr;
  CostWidget* _priceOfAll = nullptr;
};

}  // namespace qel
