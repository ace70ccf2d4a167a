#pragma once

#include <string>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/recharge/api.h"

namespace qel {

/// The membership: what it gives, its gift of the day, the days left.
class RechargeMemberMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();

 private:
  void refresh();
  void onClickGift();
  RechargeAndVipSystem& _system = get<RechargeAndVipSystem>();
};

/// "2 days 5 hours": the two largest units of what is left.
std::string timeLeftText(const Actor& who, double seconds);

}  // namespace qel
