#include "qel/gameplay/activity/model/ActivityList.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/activity/model/BattleValueActivity.h"
#include "qel/gameplay/activity/model/DailyQuestionActivity.h"
#include "qel/gameplay/activity/model/ExchangeActivity.h"
#include "qel/gameplay/activity/model/FreeStaminaActivity.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/activity/model/PotentialTreasureActivity.h"
#include "qel/gameplay/activity/model/RankActivity.h"
#include "qel/gameplay/activity/model/ResourceDoubleActivity.h"
#include "qel/gameplay/activity/model/ScratchersActivity.h"
#include "qel/gameplay/activity/model/TaskActivity.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

namespace {

template <class Kind>
std::unique_ptr<BaseActivity> make(World& world, const std::string& id) {
  return std::make_unique<Kind>(world, id);
}

struct ActivityModel {
  std::string_view type;
  std::unique_ptr<BaseActivity> (*make)(World&, const std::string&);
};
constexpr ActivityModel kActivityModels[] = {
    {"TASK", make<TaskActivity>},
    {"EXCHANGE", make<ExchangeActivity>},
    {"RESOURCEDOUBLE", make<ResourceDoubleActivity>},
    {"BATTLEVALUE", make<BattleValueActivity>},
    {"RANK", make<RankActivity>},
    {"QUESTION", make<DailyQuestionActivity>},
    {"QUESTIONANSWER", make<DailyQuestionActivity>},
    {"LOTTERY", make<ScratchersActivity>},
    {"POTENTIAL", make<PotentialTreasureActivity>},
    {"FreeStamina", make<FreeStaminaActivity>},
    {"MINIGAME", make<MiniGameActivity>},
    {"MINIGAMEJUMP", make<MiniGameActivity>},
};

}  // namespace

std::unique_ptr<BaseActivity> makeActivity(World& world, const std::string& id) {
  const std::string type = world.config().getDataByNameIdAndKey("Activity", id, "Type").text();
  const auto kind = std::find_if(std::begin(kActivityModels), std::end(kActivityModels),
                                 [&](const ActivityModel& model) { return model.type == type; });
  return kind == std::end(kActivityModels) ? make<BaseActivity>(world, id) : kind->make(world, id);
}

void synchronizeActivities(World& world, ActivityMap& activities, const Value& map) {
  for (const auto& [key, data] : map.members()) {
    const std::string id(key);
    if (!world.config().getRecordById("Activity", id).isMap()) continue;  // newer than our tables
    auto& activity = activities[id];
    if (!activity) activity = makeActivity(world, id);
    activity->synchronize(data);
  }
}

void deleteActivities(ActivityMap& activities, const Value& gone) {
  for (const auto& [id, deleted] : gone.members()) {
    const auto found = activities.find(id);
    if (found == activities.end()) continue;
    if (deleted.isMap())
      found->second->syncDeleteData(deleted);
    else
      activities.erase(found);
  }
}

ActivityList::ActivityList(World& world) {
  auto& player = world.get<PlayerSync>();
  _connections.push_back(
      player.onDelete("activities.activityMap", [this](const Value& gone) { deleteActivities(_activities, gone); }));
  _connections.push_back(player.onChange(
      "activities.activityMap", [this, &world](const Value& map) { synchronizeActivities(world, _activities, map); }));
}

const BaseActivity* ActivityList::getActivityById(std::string_view id) const {
  const auto found = _activities.find(id);
  return found == _activities.end() ? nullptr : found->second.get();
}

std::vector<const BaseActivity*> ActivityList::getActivitysByType(std::string_view type) const {
  std::vector<const BaseActivity*> list = getAll();
  std::erase_if(list, [&](const BaseActivity* activity) { return activity->getType() != type; });
  return list;
}

std::vector<const BaseActivity*> ActivityList::getAll() const {
  std::vector<const BaseActivity*> list;
  for (const auto& [id, activity] : _activities) list.push_back(activity.get());
  std::stable_sort(list.begin(), list.end(),
                   [](const auto* one, const auto* other) { return one->getShowIndex() < other->getShowIndex(); });
  return list;
}

ActivityWindow activityWindow(World& world, std::string_view id) {
  const Value& row = world.config().getRecordById("Activity", id);
  const Value& factor = row["TimeFactor"];
  const auto& time = world.get<TimeUtil>();
  const auto stamp = [&](const Value& text) { return time.remoteTime(TimeUtil::parseDateTime(text.view())); };
  if (!factor.isMap() || factor.has("inheritPoint")) return {};  // goals that are reached, not dates
  if (row["Time"].view() != "WEEK") return {stamp(factor["start"].at(0)), stamp(factor["end"])};

  // Weeks are counted from a Monday long ago, at 05:00.
  constexpr std::int64_t kWeek = 7 * TimeUtil::kDaySeconds;
  const std::int64_t monday = time.remoteTime(TimeUtil::parseDateTime("2020-01-06 05:00:00"));
  const std::int64_t cycle = std::max<std::int64_t>(factor["cycle"].integer(1), 1);
  std::int64_t week = (time.now() - monday) / kWeek;
  for (;; ++week) {
    if (week % cycle != factor["week"].integer() % cycle) continue;
    const std::int64_t open = monday + week * kWeek + (factor["day"].integer(1) - 1) * TimeUtil::kDaySeconds;
    const ActivityWindow window{open, open + factor["days"].integer(7) * TimeUtil::kDaySeconds};
    if (window.finish > time.now()) return window;
  }
}

}  // namespace qel
