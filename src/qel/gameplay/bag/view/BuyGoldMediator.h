#pragma once

#include "qel/gameplay/bag/view/DailyBuyMediator.h"

namespace qel {

/// Sells gold for diamonds, once or as often as is left today. Some purchases bring several times as much.
class BuyGoldMediator : public DailyBuyMediator {
 public:
  using DailyBuyMediator::DailyBuyMediator;
  void enterWithData();

 private:
  Purchases::Offer offer(int times) const override { return Purchases(world()).gold(times); }
  void buy(int times) override { _bag.requestBuyGold(times); }
};

}  // namespace qel
