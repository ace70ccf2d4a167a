#pragma once

#include "qel/gameplay/activity/model/TaskActivity.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// A mini game that can be played for some days: so many plays a day, more for diamonds, and goals for good scores.
/// "ActivityConfig" holds "MiniGameConfig" {type: which game}, "maxTimes" (plays a day), "limitBuyTimes" and "cost"
/// {id, amount} of further ones, "tasks" for the best score and "finalTasks" for all scores together, "rules" and
/// "maximumShow" (places of its ranking).
class MiniGameActivity : public TaskActivity {
 public:
  static constexpr std::string_view kTypes[] = {"MINIGAME", "MINIGAMEJUMP"};
  using TaskActivity::TaskActivity;
  void synchronize(const Value& data) override;
  bool hasRedPoint() const override { return hasRewardToGet() || hasChallengeRedPoint(); }
  /// Players can go on playing when they have reached all goals, so the activity is never finished before its end.
  bool isFinished() const override { return false; }
  /// Only MiniGameType::kPlumber can be closed by a switch. The switches of other games only hide their red points.
  std::string getSwitch() const override;

  /// Plays that are left today.
  int getCurTimes() const { return _curTimes; }
  /// Whether the last play was interrupted, so that the next one is free.
  bool isNextFree() const { return _nextFree; }
  /// All plays of today, with those that were bought.
  int getAllTimes() const { return number("maxTimes") + _buyTimes; }
  int getBuyTimes() const { return _buyTimes; }
  int getLimitBuyTimes() const { return number("limitBuyTimes"); }
  /// The price of one more play. The settings have one price for all, or a list whose last price holds for all further
  /// plays.
  Amount getCost() const;
  const Value& getRules() const { return getActivityConfig()["rules"]; }

  /// The best score of all plays, and their sum.
  int getHistoryHighestScore() const { return _highestScore; }
  int getHighestScorenew() const { return _highestScore; }
  int getTotalScore() const { return _totalScore; }
  /// Tasks for the best score and for the sum of all scores, the nearest goal first.
  std::vector<const ActivityTask*> getTaskList() const { return tasksOf("tasks"); }
  std::vector<const ActivityTask*> getFinalTaskList() const { return tasksOf("finalTasks"); }

  /// The number of the board that is played next, from 1. Some games have another board for each play.
  int getStep() const { return _step; }

  /// Whether further plays today bring no more rewards.
  bool isLimitReward() const { return _isLimitReward; }
  /// The rewards that the player has got in the game today: amounts by item.
  const Value& getDailyReward() const { return _dailyReward; }
  bool hasChallengeRedPoint() const { return _curTimes > 0; }

  // --- the same under the names that some mini games use
  int getSarvikAllTimes() const { return getAllTimes(); }
  bool canBuyTimesSarvik() const { return _buyTimes < getLimitBuyTimes(); }
  Amount getSarvikCost() const { return getCost(); }
  int getSarvikMaximumShow() const { return number("maximumShow"); }
  bool hasSarvikRewardRedPoint() const { return hasRewardToGet(); }
  bool hasSarvikRedPoint() const { return hasRedPoint(); }

 private:
  int number(const char* setting) const { return getActivityConfig()[setting].asInt(); }
  std::vector<const ActivityTask*> tasksOf(const char* setting) const;

  int _curTimes = 0, _buyTimes = 0, _highestScore = 0, _totalScore = 0, _step = 1;
  bool _isLimitReward = false, _nextFree = false;
  Value _dailyReward;
};

}  // namespace qel
