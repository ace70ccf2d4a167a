#pragma once

#include "common/Event.h"
#include "config/RowOf.h"
#include "qel/gameplay/activity/model/BaseActivity.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// The activity offers another pack, or until another time.
inline constexpr Event<> EVT_ACTIVITY_NEW_GIFTLIMITGIFT_RESET{"EVT_ACTIVITY_NEW_GIFTLIMITGIFT_RESET"};

/// A pack for sale for some days, which suits the player's progress: a row of "MazePack". The server keeps
/// "mazePackId", "buyTimes", "maxTimes", "closeTs" (server ms) and "rewards" {place from 0: reward}.
class NewTimeLimitGiftActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"TIMELIMITEDPACK"};
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;
  bool hasRedPoint() const override { return !getTimeOverSta(); }
  bool isNewOnce() const override { return true; }
  std::string getSeenKey() const override { return getId() + "_" + std::to_string(_closeTs); }
  bool isFinished() const override { return getSoldOutSta(); }

  bool getSoldOutSta() const { return _buyTimes >= _buyTimesLimit; }
  /// When the offer ends, in server ms.
  std::int64_t getTimeEnd() const { return std::min(getEndTime(), _closeTs); }
  bool getTimeOverSta() const;
  int getBuyTimesLimit() const { return _buyTimesLimit; }
  const Rewards& getRewards() const { return _rewards; }
  /// The row of "MazePack".
  RowOf<"MazePack"> getConfigData() const;
  double getPrice() const;

 private:
  int _buyTimes = 0, _buyTimesLimit = 0;
  std::int64_t _closeTs = 0;
  std::string _mazePackId;
  Rewards _rewards;
};

}  // namespace qel
