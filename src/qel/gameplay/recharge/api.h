#pragma once

#include <string>

#include "qel/base/Actor.h"
#include "qel/gameplay/recharge/model/RechargeAndVipModel.h"

namespace qel {

class Label;

enum class RechargeTab : int { kPatron = 1, kMonthCard = 2, kGoods = 3, kMember = 4, kPacks = 5 };

/// Opens the till, the screen with everything that is sold for money.
struct OpenRecharge {
  RechargeTab tabType = RechargeTab::kGoods;
  // The screen that led here, such as "monthSignIn".
  std::string from;
  FIELDS(tabType, from)
};
inline constexpr View<OpenRecharge> kRechargeMainView{"rechargeMainView"};
/// Shows the daily reward or the head frame of a privilege.
struct ShowPrivilege {
  // Text keys
  std::string title, tips;
  std::string rewardId, frameId;
  FIELDS(title, tips, rewardId, frameId)
};
inline constexpr Popup<ShowPrivilege> kRechargeMemberPopView{"rechargeMemberPopView"};
inline constexpr Popup<> kRechargeSubscribeView{"RechargeSubscribeView"};
inline constexpr Popup<> kChargeGuideView{"ChargeGuideView"};

inline constexpr Event<> EVT_REFRESH_MONTHCARD{"EVT_REFRESH_MONTHCARD"};
inline constexpr Event<> EVT_MEMBER_GETREWARD_SUCC{"EVT_MEMBER_GETREWARD_SUCC"};
inline constexpr Event<> EVT_REFRESH_CHARGEGUIDE_VIEW{"EVT_REFRESH_CHARGEGUIDE_VIEW"};

/// Purchases for money: what is sold, what the player has, and the requests.
class RechargeAndVipSystem : public Actor {
 public:
  explicit RechargeAndVipSystem(Client& client);

  RechargeAndVipModel& getRechargeAndVipModel() const { return world().get<RechargeAndVipModel>(); }
  const PrivilegeModel& getMember() const { return getRechargeAndVipModel().getMember(); }
  const PrivilegeModel& getSubscribe() const { return getRechargeAndVipModel().getSubscribe(); }
  std::string getMonthCardName(const std::string& cardId) const;
  std::int64_t getVipNeedDiamond(int level) const { return getRechargeAndVipModel().getVipNeedDiamond(level); }
  /// Whether the daily reward of a month card can be taken.
  bool hasMonthCardRedPoint() const;
  /// Whether the daily reward of the membership can be taken.
  bool hasMemberRedPoint() const { return getMember().getRewardStatus() == PrivilegeRewardStatus::kCanGet; }
  /// Whether the player has never looked at the membership, or not today although his own ends soon.
  bool isMemberEntranceHasRedPoint() const;

  /// Opens the till, or tells what unlocks it.
  void enter(const OpenRecharge& page = {});

  /// Whether purchases cost play money, of which the player gets some each day, instead of real money.
  bool usesPlayMoney() const;
  /// How much play money the player has, for every screen where it buys something; "" for real money.
  std::string purseText() const;
  /// A price in money, with its currency.
  std::string priceText(double price) const;
  /// Makes a price red while the player has too little play money for it.
  void markPrice(Label& label, double price) const;
  /// Buys a row of "Pay". With play money it asks the player first, or tells him in how many days he can afford it. For
  /// real money the publisher asks in its own way.
  void buy(const std::string& payId);
  void requestObtainMCReward(const std::string& cardId);
  void requestGetPrivilegeReward(const std::string& type);

 private:
  /// Orders something and pays for it. Play money brings the rewards at once; a publisher's payment is completed on the
  /// server.
  void order(const std::string& payId);
  void showRewards(const Value& data);
};

}  // namespace qel
