#pragma once

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// The page of month cards: what each of them gives, for how long, and today's reward.
class RechargeMCMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();

 private:
  void refreshAllCards();
  void refreshCardInfo(std::size_t index);
  void showSum(Node& row, const Rewards& sum);
  RechargeAndVipSystem& _system = get<RechargeAndVipSystem>();
};

}  // namespace qel
