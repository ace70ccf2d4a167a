#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class RankList;
class World;

/// A game that is always there: its row of "ClubGame", and what the player has played today. The club keeps its
/// ranking.
class BasicClubGame {
 public:
  BasicClubGame(World& world, std::string id);
  virtual ~BasicClubGame() = default;

  /// Takes over changed data. A key that is absent leaves its value alone. Overriding functions call this first.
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
  /// Plays bought today, plays that can be bought a day, and how many of them are left to buy.
  int getExtraTimes() const { return _extraTimes; }
  int getMaxBuyCostTimes() const { return _config["MaxBuyTimes"].asInt(); }
  int getBuyTimes() const { return std::max(getMaxBuyCostTimes() - _extraTimes, 0); }
  std::string getBuyCostItemId() const { return _config["Cost"]["id"].text(); }
  /// The price of the n-th play bought on a day, from 1. The last price in the table holds for all further ones.
  int getCostBuyTimes(int n) const;

  int getHistoryHighScore() const { return _historyHighScore; }
  /// The farthest floor that the player ever reached; 0 for games without floors.
  int getHistoryHighStage() const { return _historyHighStage; }
  /// The most that the game pays today, {code: amount}. Bought plays and the upgrades of the player's club raise it.
  Value getMaxReward() const;
  /// What the game has paid today, {code: amount}.
  const Value& getDailyReward() const { return _dailyReward; }
  /// The share that the player's club adds to each score: 0.1 for a tenth.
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
  // What the player's club adds: {times, scoreBuff, limit {code: amount}}.
  Value _club;
};

}  // namespace qel
