#pragma once

#include <string>
#include <vector>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/gameplay/recharge/model/DiscountShop.h"

namespace qel {

inline constexpr InnerView<> kDiscountShopView{"DiscountShopView"};

/// Packs: what has just come within reach, for a day and on its own; those of the days that run now; and those that
/// stay. What is new is marked for a day, until it was seen.
class DiscountShopMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();
  /// Other pages take from the same purse.
  void refreshView() override { refreshButtonState(); }

 private:
  enum Tab { kAd = 1, kActivity = 2, kAlways = 3 };
  void chooseTab();
  void refreshButtonState();
  void showPacks();
  std::vector<DiscountShop::Pack> packs(Tab tab) const;
  bool isNew(Tab tab) const;
  bool isAdViewOpen() const { return !packs(kAd).empty(); }
  std::string seenKey(const std::string& id) const;

  RechargeAndVipSystem& _system = get<RechargeAndVipSystem>();
  Tab _selectIndex = kAlways;
};

}  // namespace qel
