#pragma once

#include <algorithm>

#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/activity/model/TaskActivity.h"

namespace qel {

/// A reward for each day on which the player pays enough, and a small free one. The days are the tasks, in their order;
/// what is paid above one target counts for the next days. The server keeps "lastGetFreeGiftTime" (server ms), and
/// makes it 0 when a day begins.
class DailyRechargeNewActivity : public TaskActivity {
 public:
  static constexpr std::string_view kTypes[] = {"DAILYCHARGENEW"};
  // Operations: to take the free reward of the day, and the reward for today's payments.
  static constexpr int kTakeFreeGift = 101, kTakeDayReward = 102;
  using TaskActivity::TaskActivity;
  void synchronize(const Value& data) override {
    TaskActivity::synchronize(data);
    if (data.contains("lastGetFreeGiftTime")) _freeGiftTakenAt = data["lastGetFreeGiftTime"].integer();
  }
  bool hasRewardToGet() const override { return isFreeGiftReady() || isTodayReady(); }
  bool isFinished() const override { return false; }

  /// Today's place in getTaskList, from 0.
  int getCurTaskIndex() const {
    const auto& time = _world.get<TimeUtil>();
    const auto day = time.daysBetween(getStartTime() / 1000, time.now());
    return static_cast<int>(std::clamp<std::int64_t>(day, 0, static_cast<std::int64_t>(getTaskList().size()) - 1));
  }
  const Value& getTaskList() const { return getActivityConfig()["tasks"]; }
  /// The task of a day, counted from 0; null until the server has sent its data.
  const ActivityTask* getTaskOf(int index) const {
    return getTaskById(getTaskList().at(static_cast<std::size_t>(index)).view());
  }
  const ActivityTask* getTodayTask() const { return getTaskOf(getCurTaskIndex()); }
  bool isTodayReady() const {
    return getTodayTask() && getTodayTask()->getStatus() == ActivityTaskStatus::kFinishNotGet;
  }
  bool isFreeGiftReady() const { return _freeGiftTakenAt == 0; }
  std::string getDailyFreeReward() const { return getActivityConfig()["freeReward"].text(); }
  std::string getShowHeroId() const { return getActivityConfig()["showHero"].text(); }
  std::string getShowTitle() const { return getActivityConfig()["showTitle"].text(); }

 private:
  // Server ms when the player took today's free reward; 0 when he has not taken it yet.
  std::int64_t _freeGiftTakenAt = 0;
};

}  // namespace qel
