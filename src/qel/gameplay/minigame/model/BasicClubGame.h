#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class RankList;
class World;

/// A game that is always there: its row of "ClubGame", and what the player has played today. The club keeps its board.
class BasicClubGame {
 public:
  BasicClubGame(World& world, std::string id);
  virtual ~BasicClubGame() = default;

  /// What has changed; a key that is absent leaves its value alone. Games with more call this first.
  virtual void synchronize(const Value& data);
  virtual void del(const Value& deleted);

  const std::string& getId() const { return _id; }
  std::string getGameType() const { return _config["GameType"].text(); }
  /// A row of "UnlockSystem".
  std::string getUnlockId() const { return _config["UnlockId"].text(); }
  RowOf<"ClubGame"> getConfig() const { return _config; }

  /// Plays that are left today, and those that a day has without bought ones.
  int getTimes() const { return std::max(getTimesMax() + _extraTimes - _used, 0); }
  int getTimesMax() const;
  /// The last play was cut off, and the next one costs nothing.
  bool isNextFree() const { return _nextFree; }
  /// Bought today, the most that can be, and how many still can.
  int getExtraTimes() const { return _extraTimes; }
  int getMaxBuyCostTimes() const { return _config["MaxBuyTimes"].asInt(); }
  int getBuyTimes() const { return std::max(getMaxBuyCostTimes() - _extraTimes, 0); }
  std::string getBuyCostItemId() const { return _config["Cost"]["id"].text(); }
  /// Of the n-th purchase of a day; the last price holds for all that follow.
  int getCostBuyTimes(int n) const;

  int getHistoryHighScore() const { return _historyHighScore; }
  /// The farthest that the player ever got, where a game has floors.
  int getHistoryHighStage() const { return _historyHighStage; }
  /// All that the game pays today, by code. The club raises it, as it raises plays and scores, and so do bought plays.
  Value getMaxReward() const;
  /// Of it, what was paid so far.
  const Value& getDailyReward() const { return _dailyReward; }
  /// A share that is added to each score.
  double getScoreBuff() const { return _club["scoreBuff"].number(); }
  /// Today's prizes are won; further plays count for the record.
  bool isGetRewardLimit() const;

  RankList* getRankList() const;

 protected:
  World& _world;

 private:
  const std::string _id;
  RowOf<"ClubGame"> _config;
  int _used = 0, _extraTimes = 0, _historyHighScore = 0, _historyHighStage = 0;
  bool _nextFree = false;
  Value _dailyReward;
  // {times, scoreBuff, limit {code: amount}}
  Value _club;
};

}  // namespace qel
