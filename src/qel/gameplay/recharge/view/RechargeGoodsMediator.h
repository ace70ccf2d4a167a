#pragma once

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/recharge/api.h"

namespace qel {

/// The page with diamonds: a key for each amount, and a bill with everything about the selected one before the player
/// pays.
class RechargeGoodsMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();

 private:
  void choose(std::size_t place);
  void refresh();

  RechargeAndVipSystem& _system = get<RechargeAndVipSystem>();
  std::size_t _chosen = 0;
};

}  // namespace qel
