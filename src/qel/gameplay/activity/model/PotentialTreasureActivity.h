#pragma once

#include "qel/gameplay/activity/model/BaseActivity.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// Stones to break for the materials that potentials take: a small free one, which needs time to grow again, and a
/// large one for diamonds. The reward of a stone waits until it is taken.
class PotentialTreasureActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"POTENTIAL"};
  static constexpr const char* kId = "DrawCard_Potential";
  // Operations: to break a stone, to take its reward, to break another large stone before taking the reward, and to
  // double the reward of a large stone.
  static constexpr int kDraw = 101, kTake = 102, kContinue = 103, kDouble = 104;
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;

  /// Small stones that the player has broken today.
  int getFreeDrawTimes() const { return _freeDrawTimes; }
  int getFreeTotalNum() const { return number("freeTotal"); }
  int getPayDrawTimes() const { return _payDrawTimes; }
  int getPayTotalNum() const { return number("payTotal"); }
  bool hasFreeDraw() const { return _freeDrawTimes < getFreeTotalNum(); }
  bool hasPayDraw() const { return _payDrawTimes < getPayTotalNum(); }
  /// Server ms from when on the small stone costs nothing.
  std::int64_t getFreeEndTime() const { return _freeEndTime; }
  bool isFreeReady() const;
  /// Seconds that the small stone takes to grow.
  int getFreeCloodsTimes() const { return number("freeSeconds"); }
  /// Diamonds for breaking the small stone before it has grown: a part of the whole price, by the time that is left.
  int getFreeCostDiamond() const;
  int getPayCostDiamond() const { return number("payCost"); }

  /// Which stone's reward waits to be taken: none, a small one's, or a large one's.
  enum class Pending : int { kNone = 0, kFree = 1, kPay = 2 };
  Pending getDrawNotObtainType() const { return _pending; }
  const Rewards& getRewards() const { return _rewards; }
  bool getIsRewardDoubled() const { return _doubled; }
  /// Diamonds for doubling the reward that waits.
  int getDoubleRewardDiamond() const { return number(_pending == Pending::kFree ? "freeDouble" : "payDouble"); }

  /// The extra reward that today's stones may hold, by the weekday.
  const Value& getCurrentConfig() const;

 private:
  int number(const char* setting) const { return getActivityConfig()[setting].asInt(); }

  int _freeDrawTimes = 0, _payDrawTimes = 0;
  std::int64_t _freeEndTime = 0;
  Pending _pending = Pending::kNone;
  Rewards _rewards;
  bool _doubled = false;
};

}  // namespace qel
