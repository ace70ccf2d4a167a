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

/// A card that pays each day for a month: a row of "MonthCard", and how long the player's own still runs.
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
  /// Prisms at once, and with each daily share.
  std::int64_t getReturnNum() const { return _config["ReturnNum"].integer(); }
  std::int64_t getDailyDiamondNum() const;
  /// How much of the price comes back at once, measured in the Prisms that the same money buys; 1 is all of it.
  double getRebateNum() const;
  int getDuration() const { return _config["Duration"].asInt(); }

  /// Server ms; -1 when it was never bought.
  std::int64_t getEndTimes() const { return _endTimes; }
  std::int64_t getLastRewardTimes() const { return _lastRewardTimes; }
  int getLastDuration() const { return _lastDuration > 0 ? _lastDuration : getDuration(); }

  bool isActive() const;
  /// Today's share lies ready.
  bool canReceive() const;
  /// Shares still to come, today's included until it is taken.
  int getRemainDays() const;
  /// All that it pays in so many days, with what comes at once.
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
