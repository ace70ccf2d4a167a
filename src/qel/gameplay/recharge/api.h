#pragma once

#include <string>

#include "qel/base/Actor.h"
#include "qel/gameplay/recharge/model/RechargeAndVipModel.h"

namespace qel {

class Label;

enum class RechargeTab : int { kPatron = 1, kMonthCard = 2, kGoods = 3, kMember = 4, kPacks = 5 };

/// The till: everything that costs money, and nothing that hides it.
struct OpenRecharge {
  RechargeTab tabType = RechargeTab::kGoods;
  std::string from;
  FIELDS(tabType, from)
};
inline constexpr View<OpenRecharge> kRechargeMainView{"rechargeMainView"};
/// What a privilege gives, or the gift that comes with it.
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

/// Money for the screens: what is sold, and the requests.
class RechargeAndVipSystem : public Actor {
 public:
  explicit RechargeAndVipSystem(Client& client);

  RechargeAndVipModel& getRechargeAndVipModel() const { return world().get<RechargeAndVipModel>(); }
  const PrivilegeModel& getMember() const { return getRechargeAndVipModel().getMember(); }
  const PrivilegeModel& getSubscribe() const { return getRechargeAndVipModel().getSubscribe(); }
  std::string getMonthCardName(const std::string& cardId) const;
  std::int64_t getVipNeedDiamond(int level) const { return getRechargeAndVipModel().getVipNeedDiamond(level); }
  /// A daily share waits: of any month card, or of the membership.
  bool hasMonthCardRedPoint() const;
  bool hasMemberRedPoint() const { return getMember().getRewardStatus() == PrivilegeRewardStatus::kCanGet; }
  /// Nobody has looked at what members get, or not today although the membership ends soon.
  bool isMemberEntranceHasRedPoint() const;

  /// Opens the Till, or says what opens it.
  void enter(const OpenRecharge& page = {});

  /// There is a purse that fills by itself, and no real money.
  bool usesPlayMoney() const;
  /// What is in it, and that it is a game; "" for real money. It stands wherever something is sold for it.
  std::string purseText() const;
  /// Money as players read it.
  std::string priceText(double price) const;
  /// Such a price turns red while the purse holds less.
  void markPrice(Label& label, double price) const;
  /// A publisher asks for real money in its own way. Play money is asked for here, or the player hears how long to
  /// save.
  void buy(const std::string& payId);
  void requestObtainMCReward(const std::string& cardId);
  void requestGetPrivilegeReward(const std::string& type);

 private:
  /// An order, its payment, and what came of it. A publisher's payment ends on the server.
  void order(const std::string& payId);
  void showRewards(const Value& data);
};

}  // namespace qel
