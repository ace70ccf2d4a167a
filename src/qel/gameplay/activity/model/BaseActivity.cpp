/*
 * Keeps the server's view of one activity and answers from it whether the activity runs. The
 * constructor ties the object to its config row; synchronize then merges each message into the
 * times, flags and parts, and syncDeleteData removes parts. isOpen and hasRewardToGet work out
 * their answers from that state at each call, so both say no until data has arrived.
 */
#include "qel/gameplay/activity/model/BaseActivity.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/GameConfigs.h"
#include "legs/World.h"
#include "qel/gameplay/activity/model/ActivityList.h"

namespace qel {

BaseActivity::BaseActivity(World& world, std::string id)
    : _world(world), _id(std::move(id)), _config(world.config().row<ActivityRow>(_id)) {}

void BaseActivity::synchronize(const Value& data) {
  const Value& times = data["timeStamp"];
  if (times.has("openTs")) _startTime = times["openTs"].integer();
  if (times.has("finishTs")) _endTime = times["finishTs"].integer();
  if (times["dailyReset"].present()) _dailyReset = true;
  if (data.contains("todayOpen")) _isTodayOpen = data["todayOpen"].boolean();
  synchronizeActivities(_world, _children, data["children"]);
}

void BaseActivity::syncDeleteData(const Value& deleted) { deleteActivities(_children, deleted["children"]); }

bool BaseActivity::hasRewardToGet() const {
  return std::ranges::any_of(_children, [](const auto& one) { return one.second->hasRewardToGet(); });
}

const BaseActivity* BaseActivity::getSubActivityById(std::string_view id) const {
  const auto found = _children.find(id);
  return found == _children.end() ? nullptr : found->second.get();
}

std::string BaseActivity::getTitle() const { return _world.strings().get(_config.title); }
std::string BaseActivity::getDesc() const { return _world.strings().get(_config.desc); }

// The end is exclusive: a run from 1000 to 5000 is open at 4999 and closed at 5000. The test for
// -1 matters when only the end has arrived, since -1 would pass as a start in the past.
bool BaseActivity::isOpen() const {
  const std::int64_t now = _world.serverMillis();
  const std::string closed = getSwitch();
  return _startTime != -1 && _startTime <= now && now < _endTime &&
         (closed.empty() || !_world.get<GameConfigs>().has(closed));
}

}  // namespace qel
