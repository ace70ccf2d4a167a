#pragma once

#include "qel/gameplay/activity/model/BaseActivity.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// Odd stones to break for what creases take: a small one for nothing, which needs time to grow again, and a large one
/// for diamonds. What a stone held waits until it is taken.
class PotentialTreasureActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"POTENTIAL"};
  static constexpr const char* kId = "DrawCard_Potential";
  static constexpr int kDraw = 101, kTake = 102, kContinue = 103, kDouble = 104;
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;

  /// Of today.
  int getFreeDrawTimes() const { return _freeDrawTimes; }
  int getFreeTotalNum() const { return number("freeTotal"); }
  int getPayDrawTimes() const { return _payDrawTimes; }
  int getPayTotalNum() const { return number("payTotal"); }
  bool hasFreeDraw() const { return _freeDrawTimes < getFreeTotalNum(); }
  bool hasPayDraw() const { return _payDrawTimes < getPayTotalNum(); }
  /// Server ms from when on the small stone costs nothing.
  std::int64_t getFreeEndTime() const { return _freeEndTime; }
  bool isFreeReady() const;
  /// Seconds that it takes to grow.
  int getFreeCloodsTimes() const { return number("freeSeconds"); }
  /// Diamonds for breaking it now: a part of the whole price, by the time that is left.
  int getFreeCostDiamond() const;
  int getPayCostDiamond() const { return number("payCost"); }

  /// What the last stone held: nothing, a small one's, a large one's.
  enum class Pending : int { kNone = 0, kFree = 1, kPay = 2 };
  Pending getDrawNotObtainType() const { return _pending; }
  const Rewards& getRewards() const { return _rewards; }
  bool getIsRewardDoubled() const { return _doubled; }
  /// Diamonds for twice as much.
  int getDoubleRewardDiamond() const { return number(_pending == Pending::kFree ? "freeDouble" : "payDouble"); }

  /// What today's stones may hold besides; it changes with the game day.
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
