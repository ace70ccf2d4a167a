#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/minigame/model/BasicClubGame.h"
#include "qel/gameplay/minigame/model/ClubPlaneGameScoreList.h"
#include "qel/gameplay/minigame/model/ClubPlaneGameTaskList.h"

namespace qel {

/// The kite fight: the player's scores of day, week and all time, the tasks of his club, and whether he ever beat the
/// boss.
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
  /// Whether the server may play a kite fight for the player.
  bool canSweep() const;
  /// The claimed steps of the week, by their score as text.
  const std::map<std::string, bool, std::less<>>& getWeeklyRewardedScore() const { return _weeklyRewardedScore; }
  /// The steps of the week that are reached and not claimed, the lowest first.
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
