#pragma once

#include "qel/gameplay/bag/view/DailyBuyMediator.h"

namespace qel {

/// Offers gold for diamonds, one by one or all that is left today. Now and then a buy counts double.
class BuyGoldMediator : public DailyBuyMediator {
 public:
  using DailyBuyMediator::DailyBuyMediator;
  void enterWithData();

 private:
  Purchases::Offer offer(int times) const override { return Purchases(world()).gold(times); }
  void buy(int times) override { _bag.requestBuyGold(times); }
};

}  // namespace qel
