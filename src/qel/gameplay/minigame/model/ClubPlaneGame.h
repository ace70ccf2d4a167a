#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "qel/gameplay/minigame/model/BasicClubGame.h"
#include "qel/gameplay/task/model/TaskModel.h"

namespace qel {

/// A task that the club sets for the kite fight.
class ClubPlaneGameTask : public TaskModel {
 public:
  using TaskModel::TaskModel;
  const Value& getCondition() const { return getConfig()["Condition"]; }
  int getOrderNum() const { return static_cast<int>(getConfig()["OrderNum"].integer()); }
};

class ClubPlaneGameTaskList {
 public:
  explicit ClubPlaneGameTaskList(World& world) : _world(world) {}
  /// By their ids; those without a row of "Task" are left out.
  void synchronize(const Value& tasks);
  /// Null for one that is not set.
  const ClubPlaneGameTask* getTaskById(std::string_view id) const;
  const std::vector<std::unique_ptr<ClubPlaneGameTask>>& getTaskList() const { return _taskList; }
  /// One is done and waits to be claimed.
  bool hasRedPoint() const;

 private:
  World& _world;
  std::vector<std::unique_ptr<ClubPlaneGameTask>> _taskList;
};

/// A sum of a week's scores that brings something.
struct ClubPlaneGameScore {
  std::string rewardId;  // a row of "Reward"
  double amount = 0;
};

class ClubPlaneGameScoreList {
 public:
  explicit ClubPlaneGameScoreList(World& world);
  /// From 1, the least first; null behind the last.
  const ClubPlaneGameScore* getDataByIndex(std::size_t index) const;
  const ClubPlaneGameScore* getDataByScore(double score) const;
  std::size_t size() const { return _steps.size(); }

 private:
  std::vector<ClubPlaneGameScore> _steps;
};

/// The kite fight: the scores of day, week and all time, what the club asks for, and whether the big kite ever came
/// down.
class ClubPlaneGame : public BasicClubGame {
 public:
  ClubPlaneGame(World& world, std::string id);
  void synchronize(const Value& data) override;
  void del(const Value& deleted) override;

  int getDailyTotalScore() const { return _dailyTotalScore; }
  int getDailyHighScore() const { return _dailyHighScore; }
  int getWeeklyTotalScore() const { return _weeklyTotalScore; }
  int getWeeklyHighScore() const { return _weeklyHighScore; }
  bool getEverKillBoss() const { return _everKillBoss; }
  /// The server may fly for the player.
  bool canSweep() const;
  /// Steps of the week that were claimed, by their score.
  const std::map<std::string, bool, std::less<>>& getWeeklyRewardedScore() const { return _weeklyRewardedScore; }

  ClubPlaneGameTaskList& getTaskList() { return _taskList; }
  const ClubPlaneGameTaskList& getTaskList() const { return _taskList; }
  const ClubPlaneGameScoreList& getScoreList() const { return _scoreList; }

 private:
  int _dailyTotalScore = 0, _dailyHighScore = 0, _weeklyTotalScore = 0, _weeklyHighScore = 0;
  bool _everKillBoss = false;
  std::map<std::string, bool, std::less<>> _weeklyRewardedScore;
  ClubPlaneGameTaskList _taskList;
  ClubPlaneGameScoreList _scoreList;
};

}  // namespace qel
