#pragma once

#include <string>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/recharge/api.h"

namespace qel {

/// The page of the membership: what it gives, today's reward, and the days left.
class RechargeMemberMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();

 private:
  void refresh();
  void onClickGift();
  RechargeAndVipSystem& _system = get<RechargeAndVipSystem>();
};

/// The time left in two units, such as "5 d 2 h" or "50 h 12 min". Days are only used when there are more than three.
std::string timeLeftText(const Actor& who, double seconds);

}  // namespace qel
