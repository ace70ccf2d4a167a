#pragma once

#include "qel/base/View.h"

namespace qel {

/// The pages of the till, one for each tab.
inline constexpr InnerView<> kRechargeGoodsView{"RechargeGoodsView"};
inline constexpr InnerView<> kRechargeMCView{"RechargeMCView"};
inline constexpr InnerView<> kRechargePatronView{"RechargePatronView"};
inline constexpr InnerView<> kRechargeMemberView{"RechargeMemberView"};

}  // namespace qel
