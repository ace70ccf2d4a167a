#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "qel/gameplay/recharge/model/MonthCardModel.h"
#include "qel/gameplay/recharge/model/PrivilegeModel.h"
#include "qel/gameplay/recharge/model/RechargeGoodsModel.h"
#include "qel/gameplay/recharge/model/ValuedMember.h"

namespace qel {

/// What can be bought for money, and what the player has of it. Follows the player's data by itself. The lists never
/// change their order, so an index into them stays valid.
class RechargeAndVipModel {
 public:
  explicit RechargeAndVipModel(World& world);

  const std::vector<std::unique_ptr<RechargeGoodsModel>>& getRechargeGoodsList() const { return _goods; }
  const std::vector<std::unique_ptr<MonthCardModel>>& getMonthCardList() const { return _cards; }
  /// Removes what this platform's store doesn't sell, by the row of "Pay".
  void keepOnly(const std::function<bool(const std::string& payId)>& isSold);
  /// The card with this id; null for a card that isn't sold here.
  MonthCardModel* getMonthCardById(std::string_view id) const;
  const PrivilegeModel& getMember() const { return _member; }
  const PrivilegeModel& getSubscribe() const { return _subscribe; }
  const ValuedMember& getValuedMember() const { return _valued; }
  /// Play money in the player's purse.
  std::int64_t getPocketMoney() const { return _pocketMoney; }
  /// Days until the player has so much play money; 0 when he has it now.
  int daysUntil(std::int64_t price) const;
  /// Money paid so far.
  double getHasChargeNum() const { return _sumCharge; }
  /// Rows of "ChargeGuide" that the server offers now.
  const std::vector<std::string>& getChargeGuides() const { return _guides; }

  /// Rewards for VIP levels that the server has named, those for money and the free ones. Ids are only added, never
  /// removed. The game's own server names none.
  const std::set<std::string, std::less<>>& getVipRewards() const { return _vipRewards; }
  const std::set<std::string, std::less<>>& getVipFreeRewards() const { return _vipFreeRewards; }
  void synchronizeVipRewards(const Value& ids);
  void synchronizeVipFreeRewards(const Value& ids);

  /// The VIP experience with which a level begins.
  std::int64_t getVipExp(int level) const;
  /// The VIP level that so much experience makes.
  int levelOf(std::int64_t vipExp) const;
  /// Diamonds that the player still has to buy to reach a level.
  std::int64_t getVipNeedDiamond(int level) const;

 private:
  void synchronizeModel(const Value& mall);

  World& _world;
  std::vector<std::unique_ptr<RechargeGoodsModel>> _goods;
  std::vector<std::unique_ptr<MonthCardModel>> _cards;
  PrivilegeModel _member, _subscribe;
  ValuedMember _valued;
  double _sumCharge = 0;
  std::int64_t _pocketMoney = 0;
  std::vector<std::string> _guides;
  std::set<std::string, std::less<>> _vipRewards, _vipFreeRewards;
  std::vector<Connection> _connections;
};

}  // namespace qel
