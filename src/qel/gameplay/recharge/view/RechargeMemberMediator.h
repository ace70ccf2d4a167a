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

/// "5 d 2 h", "50 h 12 min": two units, and days only when there are more than three.
std::string timeLeftText(const Actor& who, double seconds);

}  // namespace qel
