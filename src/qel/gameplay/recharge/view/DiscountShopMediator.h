#pragma once

#include <string>
#include <vector>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/gameplay/recharge/model/DiscountShop.h"

namespace qel {

inline constexpr InnerView<> kDiscountShopView{"DiscountShopView"};

/// The packs, in three tabs: the newest one, for a day; those of the running activity; and those that are always sold.
/// A tab with new packs is marked for a day, or until the player has seen them.
class DiscountShopMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();
  /// Called when the page is shown again: purchases on other pages may have changed the player's play money.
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
