#pragma once

#include "qel/gameplay/bag/view/DailyBuyMediator.h"

namespace qel {

/// Sells stamina for diamonds, and offers a stamina item from the bag if there is one.
class BuyEnergyMediator : public DailyBuyMediator {
 public:
  using DailyBuyMediator::DailyBuyMediator;
  void enterWithData();

 private:
  void refresh() override;
  void showRecovery();
  Purchases::Offer offer(int) const override { return Purchases(world()).energy(); }
  void buy(int) override;
  void onClickUse();

  // The stamina item that is offered for use; "" when the bag has none.
  std::string _itemId;
};

}  // namespace qel
