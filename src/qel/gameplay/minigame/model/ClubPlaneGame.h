#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/minigame/model/BasicClubGame.h"
#include "qel/gameplay/minigame/model/ClubPlaneGameScoreList.h"
#include "qel/gameplay/minigame/model/ClubPlaneGameTaskList.h"

namespace qel {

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
  /// Those that are reached and wait to be claimed, the least first.
  std::vector<ClubPlaneGameScore> getReadySteps() const;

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
