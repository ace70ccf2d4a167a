/*
 * Works out what a month card gives, whether it runs and how many rewards are left, from its
 * config row and three values that the server synchronizes. Those times are in milliseconds while
 * TimeUtil's are in seconds, hence the divisions by 1000.
 */
#include "qel/gameplay/recharge/model/MonthCardModel.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/recharge/model/RechargeGoodsModel.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

// The price is computed from _config, so _config has to stay declared before _price in the class.
MonthCardModel::MonthCardModel(World& world, const std::string& id)
    : _world(world), _id(id), _config(world.config().requireRow<"MonthCard">(id)), _price(moneyPrice(world, _config)) {}

void MonthCardModel::synchronizeModel(const Value& data) {
  // A field that is missing from the data keeps its old value, so partial updates work.
  if (data.contains("endTimes")) _endTimes = data["endTimes"].integer();
  if (data.contains("lastRewardTimes")) _lastRewardTimes = data["lastRewardTimes"].integer();
  if (data.contains("lastDuration")) _lastDuration = data["lastDuration"].asInt();
}

// Goes back to the initial values: the card is inactive, and getLastDuration falls back to the
// configured duration.
void MonthCardModel::delData() { _endTimes = -1, _lastRewardTimes = 0, _lastDuration = 0; }

std::string MonthCardModel::getName() const { return _world.strings().get(_config["Name"].text()); }

std::int64_t MonthCardModel::getDailyDiamondNum() const {
  std::int64_t sum = 0;
  for (const Reward& reward : _world.get<RewardSystem>().getContent(getDailyReward()))
    if (reward.code == CurrencyIdKind::kDiamond) sum += reward.amount;
  return sum;
}

double MonthCardModel::getRebateNum() const {
  ConfigReader& config = _world.config();
  const auto heap = config.row<"Mall">(config.getKeysOfTable("Mall").front());
  // The first row of "Mall" sets the rate. If it sells 60 diamonds for 6, a card for 30 compares
  // with 300 diamonds, and a ReturnNum of 150 gives 0.5.
  const double bought = heap["Getnumber"].number() * _price / moneyPrice(_world, heap);
  return bought > 0 ? static_cast<double>(getReturnNum()) / bought : 0;
}

Rewards MonthCardModel::getSum(int days) const {
  Rewards shares = _world.get<RewardSystem>().getContent(getDailyReward());
  for (Reward& share : shares) share.amount *= days;
  // For 0 days the amounts are all 0; clearing them keeps empty entries out of the merged list.
  if (days == 0) shares.clear();
  return RewardSystem::mergeRewards(
      {{{.code = std::string(CurrencyIdKind::kDiamond), .amount = getReturnNum()}}, shares});
}

bool MonthCardModel::isActive() const { return _endTimes != -1 && _endTimes >= _world.serverMillis(); }

bool MonthCardModel::canReceive() const {
  const auto& time = _world.get<TimeUtil>();
  // If the clock was ahead for a while, the rewards of the days until then were taken already.
  return isActive() && time.daysBetween(_lastRewardTimes / 1000, time.now()) > 0;
}

int MonthCardModel::getRemainDays() const {
  if (!isActive()) return 0;
  const auto& time = _world.get<TimeUtil>();
  // Counting starts at the later of now and the last reward, so days already taken aren't counted
  // again. With two days from today to the end, the result is 3 before today's reward is taken and
  // 2 after.
  const std::int64_t paidUntil = std::max(time.now(), _lastRewardTimes / 1000);
  // The card ends with the last second of a game day.
  const auto days = static_cast<int>(time.daysBetween(paidUntil, _endTimes / 1000)) + (canReceive() ? 1 : 0);
  return std::clamp(days, 0, getLastDuration());
}

}  // namespace qel
