#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

class TabBtnWidget;

/// The pages of the till, one a tab.
inline constexpr View<> kRechargeGoodsView{"RechargeGoodsView"};
inline constexpr View<> kRechargeMCView{"RechargeMCView"};
inline constexpr View<> kRechargePatronView{"RechargePatronView"};
inline constexpr View<> kRechargeMemberView{"RechargeMemberView"};

class RechargeMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenRecharge& data);
  void showTab(RechargeTab tab);

 private:
  TabBtnWidget* _tabs = nullptr;
};

/// Heaps of Prisms on the keys of a till, and the bill that tells all before anybody pays.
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

/// Month cards: what each pays, for how long, and today's share.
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

/// What each level as a patron gives.
class RechargePatronMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();

 private:
  void showLevels();
  std::int64_t _shown = -1;  // the patronage that the list was made for
};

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
