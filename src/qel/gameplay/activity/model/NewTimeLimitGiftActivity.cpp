/*
 * Holds the pack on offer and tells listeners when the server swaps it or moves its end. The price
 * isn't part of the updates but comes from the tables, through the row of the pack.
 */
#include "qel/gameplay/activity/model/NewTimeLimitGiftActivity.h"

#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

void NewTimeLimitGiftActivity::synchronize(const Value& data) {
  const std::int64_t closed = _closeTs;
  const std::string pack = _mazePackId;
  BaseActivity::synchronize(data);
  if (data.contains("buyTimes")) _buyTimes = data["buyTimes"].asInt();
  if (data.contains("maxTimes")) _buyTimesLimit = data["maxTimes"].asInt();
  if (data.contains("closeTs")) _closeTs = data["closeTs"].integer();
  if (data.contains("mazePackId")) _mazePackId = data["mazePackId"].text();
  // The list is replaced as a whole, and its entries are read by the keys "0", "1" and so on to
  // keep their order.
  if (data.contains("rewards")) {
    _rewards.clear();
    for (std::size_t i = 0; i < data["rewards"].size(); ++i)
      _rewards.push_back(readFields<Reward>(data["rewards"][std::to_string(i)]));
  }
  // The first update, from 0 and an empty id, raises no event. It comes last so that listeners
  // find the new values.
  if ((closed != 0 && closed != _closeTs) || (!pack.empty() && pack != _mazePackId))
    _world.dispatch(EVT_ACTIVITY_NEW_GIFTLIMITGIFT_RESET);
}

bool NewTimeLimitGiftActivity::getTimeOverSta() const {
  return getSoldOutSta() || getTimeEnd() <= _world.serverMillis();
}

RowOf<"MazePack"> NewTimeLimitGiftActivity::getConfigData() const {
  return _world.config().row<"MazePack">(_mazePackId);
}

double NewTimeLimitGiftActivity::getPrice() const {
  return _world.config().row<"Pay">(getConfigData()["Pay"].view())["Price"].number();
}

}  // namespace qel
