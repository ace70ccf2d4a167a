#pragma once

#include "qel/gameplay/bag/view/DailyBuyMediator.h"

namespace qel {

/// Offers stamina for diamonds, and reminds of what the bag holds of it.
class BuyEnergyMediator : public DailyBuyMediator {
 public:
  using DailyBuyMediator::DailyBuyMediator;
  void enterWithData();

 private:
  void refresh() override;
  void showBack();
  Purchases::Offer offer(int) const override { return Purchases(world()).energy(); }
  void buy(int) override;
  void onClickUse();

  // "" when the bag has none.
  std::string _itemId;
};

}  // namespace qel
