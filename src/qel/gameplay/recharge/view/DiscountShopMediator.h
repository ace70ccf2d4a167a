#pragma once

#include <string>
#include <vector>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/gameplay/recharge/model/DiscountShop.h"

namespace qel {

inline constexpr View<> kDiscountShopView{"DiscountShopView"};

/// Packs: those of the days that run now, and those that stay. What is new is marked for a day, until it was seen.
class DiscountShopMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();

 private:
  enum Tab { kActivity = 1, kAlways = 2 };
  void refreshButtonState();
  void showPacks();
  std::vector<DiscountShop::Pack> packs(Tab tab) const;
  bool isNew(Tab tab) const;
  std::string seenKey(const std::string& id) const;

  RechargeAndVipSystem& _system = get<RechargeAndVipSystem>();
  Tab _selectIndex = kAlways;
};

}  // namespace qel
