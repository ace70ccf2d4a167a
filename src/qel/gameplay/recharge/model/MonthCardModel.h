#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

struct Reward;
class World;

/// The kinds of month card, as "MonthCard" names them.
enum class mcType : int { kWelfare = 1, kSupremacy = 2, kHunJing = 3 };

/// A month card gives a reward each day: a row of "MonthCard", and the state of the player's own card.
class MonthCardModel {
 public:
  MonthCardModel(World& world, const std::string& id);
  void synchronizeModel(const Value& data);
  void delData();

  const std::string& getId() const { return _id; }
  std::string getName() const;
  std::string getPayId() const { return _config["Pay"].text(); }
  mcType getType() const { return static_cast<mcType>(_config["Type"].integer()); }
  int getPosition() const { return _config["Position"].asInt(); }
  double getPrice() const { return _price; }
  /// A row of "Reward".
  std::string getDailyReward() const { return _config["DailyReward"].text(); }
  /// Diamonds that the player gets at once.
  std::int64_t getReturnNum() const { return _config["ReturnNum"].integer(); }
  /// Diamonds in each daily reward.
  std::int64_t getDailyDiamondNum() const;
  /// The diamonds that come at once, as a share of those that the same money buys otherwise; 1 for all of them.
  double getRebateNum() const;
  /// Days that one purchase lasts.
  int getDuration() const { return _config["Duration"].asInt(); }

  /// Server milliseconds when the card ends; -1 when it was never bought.
  std::int64_t getEndTimes() const { return _endTimes; }
  std::int64_t getLastRewardTimes() const { return _lastRewardTimes; }
  /// Days that the player's card lasts in all, with those that he has added to it.
  int getLastDuration() const { return _lastDuration > 0 ? _lastDuration : getDuration(); }

  bool isActive() const;
  /// Whether today's reward can be taken.
  bool canReceive() const;
  /// Daily rewards that are still to come, today's included until it is taken.
  int getRemainDays() const;
  /// All rewards of so many days, with the diamonds that come at once.
  std::vector<Reward> getSum(int days) const;

 private:
  World& _world;
  std::string _id;
  RowOf<"MonthCard"> _config;
  double _price;
  std::int64_t _endTimes = -1, _lastRewardTimes = 0;
  int _lastDuration = 0;
};

}  // namespace qel
