#pragma once

#include "config/RowOf.h"
#include "qel/gameplay/activity/model/ActivityTask.h"
#include "qel/gameplay/activity/model/BaseActivity.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// A medal that rises by the exp of tasks, with a reward for each of its levels. Players who buy the gilded medal, also
/// called master medal, get a second reward for each level. A row of "ActivityMedal" names the levels, the tasks and
/// what is sold. The server keeps
///   exp, supply (what was added for the days before), daily, week {task id: its state}
///   taken, masterTaken (levels whose rewards were taken), isMaster, bought {pay id: 1}
class MedalActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"MEDAL"};
  static constexpr const char* kTaskTable = "ActivityMedalTask";
  // Operations: to claim the exp of a task, and to take the rewards of all levels that were reached.
  static constexpr int kClaimTaskExp = 101, kTakeLevels = 102;

  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;
  void syncDeleteData(const Value& deleted) override;
  bool hasRewardToGet() const override;
  /// The gilded medal has another name.
  std::string getTitle() const override;

  RowOf<"ActivityMedal"> getMedalConfig() const;
  int getMaxLevel() const { return static_cast<int>(getMedalConfig()["Level"].size()); }
  int getLevel() const;
  /// The progress to the next level, from 0 to 1.
  double getLevelProgress() const;

  /// The rewards of a level: both of them once the medal is gilded.
  Rewards getLevelRewards(int level) const;
  /// One of a level's two rewards, a row of "Reward".
  std::string getReward(int level, bool gilded) const;
  bool isTaken(int level, bool gilded) const { return level <= (gilded ? _masterTakenLevel : _takenLevel); }
  bool hasMedalReward() const { return _takenLevel < getLevel() || (_isMaster && _masterTakenLevel < getLevel()); }

  const ActivityTasks& getDailyTasks() const { return _daily; }
  const ActivityTasks& getWeekTasks() const { return _week; }
  int getDailyTaskCountByStatus(ActivityTaskStatus status) const { return _daily.count(status); }
  int getWeekTaskCountByStatus(ActivityTaskStatus status) const { return _week.count(status); }
  /// Exp that was added this morning for tasks that the player had left undone on days before.
  int getSupplyExp() const { return _supplyExp; }

  bool getIsBuyMasterMedal() const { return _isMaster; }
  bool isBought(const std::string& payId) const { return _bought.has(payId); }

 private:
  RowOf<"ActivityMedalLevel"> levelRow(int level) const;
  ActivityTasks _daily{_world, kTaskTable}, _week{_world, kTaskTable};
  std::int64_t _exp = 0;
  // The highest levels whose plain and whose gilded reward were taken, and the exp for tasks of the days before.
  int _takenLevel = 0, _masterTakenLevel = 0, _supplyExp = 0;
  // Whether the player has bought the gilded medal.
  bool _isMaster = false;
  Value _bought = Value::map();
};

}  // namespace qel
