#pragma once

#include "qel/base/View.h"

namespace qel {

/// The pages of the till, one a tab.
inline constexpr View<> kRechargeGoodsView{"RechargeGoodsView"};
inline constexpr View<> kRechargeMCView{"RechargeMCView"};
inline constexpr View<> kRechargePatronView{"RechargePatronView"};
inline constexpr View<> kRechargeMemberView{"RechargeMemberView"};

}  // namespace qel
