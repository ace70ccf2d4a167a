#include <algorithm>

#include "engine/Scheduler.h"
#include "engine/Stage.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/RankActivity.h"
#include "qel/gameplay/activity/service/ActivityService.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/utils/LocalStorage.h"

namespace qel {
namespace {

/// The tier that the player has reached in a ranking; 0 for none, and for all other activities.
int tierOf(const BaseActivity& activity) {
  const auto* ranking = dynamic_cast<const RankActivity*>(&activity);
  return ranking ? ranking->getTaskDoneIndex() : 0;
}

}  // namespace

ActivitySystem::ActivitySystem(Client& client) : Actor(client) {
  // Creates the list of activities now, so that it gets new data before the handlers below run.
  getActivityList();
  mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value& changes) {
    checkActivityState();
    if (changes["player"].contains("activities")) dispatch(EVT_ACTIVITY_REFRESH);
  });
  // The red points of meals change with the time of day, without new data from the server.
  keep(client.stage().scheduler().every(1, [this](float) {
    const bool hasOne = hasRedPoint();
    if (hasOne != std::exchange(_hadRedPoint, hasOne)) dispatch(EVT_REDPOINT_REFRESH);
  }));
}

/// Tells screens which activities have ended, and when a new day begins.
void ActivitySystem::checkActivityState() {
  std::map<std::string, std::int64_t> now;
  for (const BaseActivity* activity : getActivityList().getAll()) now[activity->getId()] = activity->getEndTime();
  for (const auto& [id, end] : std::exchange(_running, now)) {
    // After a long sleep of the device, the activity may have paused and begun again. One that runs without a pause,
    // like the meals, goes on.
    const BaseActivity* activity = getActivityById(id);
    if (!activity || (end != -1 && activity->getStartTime() > end)) dispatch(EVT_ACTIVITY_CLOSE, {id, {}, {}});
  }
  const auto& time = world().get<TimeUtil>();
  const std::int64_t today = time.now();
  if (_day != 0 && !time.isSameDay(_day, today)) dispatch(EVT_ACTIVITY_RESET);
  _day = today;
}

const BaseActivity* ActivitySystem::getActivityByType(std::string_view type) const {
  const auto all = getActivityList().getAll();
  const auto found = std::ranges::find_if(
      all, [type](const BaseActivity* activity) { return activity->getType() == type || activity->getUI() == type; });
  return found == all.end() ? nullptr : *found;
}

bool ActivitySystem::isActivityOpen(std::string_view id) const {
  const BaseActivity* activity = getActivityById(id);
  return activity && activity->isOpen();
}

bool ActivitySystem::isActivityOver(std::string_view id) const {
  const BaseActivity* activity = getActivityById(id);
  return !activity || activity->getEndTime() <= world().serverMillis();
}

std::string ActivitySystem::getTimeLeftText(std::string_view id, std::int64_t endTime) const {
  const double left = static_cast<double>(getActivityRemainTime(id, endTime)) / 1000;
  if (left <= 0 && endTime != 0) return text("Activity_Closed");
  const char* pattern = left > TimeUtil::kDaySeconds ? "${d} d ${HH}:${MM}" : "${HH}:${MM}:${SS}";
  return text("Activity_Time", Value::map({{"time", TimeUtil::formatTime(pattern, std::max(left, 0.0))}}));
}

std::int64_t ActivitySystem::getActivityRemainTime(std::string_view id, std::int64_t endTime) const {
  const BaseActivity* activity = getActivityById(id);
  return (endTime != 0 || !activity ? endTime : activity->getEndTime()) - world().serverMillis();
}

bool ActivitySystem::hasRewardToGet(const BaseActivity& activity) const {
  const int tier = tierOf(activity);
  if (tier == 0) return activity.hasRewardToGet();
  const int seen = client().storage().integer(activity.getRunId() + client().noteId());
  return seen == 0 || tier < seen;
}

bool ActivitySystem::hasRedPointForActivity(const BaseActivity& activity) const {
  if (hasRewardToGet(activity)) return true;
  if (!activity.hasRedPoint()) return false;
  const auto& time = world().get<TimeUtil>();
  const std::int64_t seen = notesOf(client()).integer(activity.getSeenKey());
  return activity.isNewOnce() ? seen * 1000 < activity.getStartTime() : !time.isSameDay(seen, time.now());
}

bool ActivitySystem::hasRedPoint() const {
  const auto all = getActivityList().getAll();
  return std::ranges::any_of(all, [this](const BaseActivity* activity) {
    const ActivityShowTab tab = activity->getShowTab();
    const bool listed = tab == ActivityShowTab::kInActivity || tab == ActivityShowTab::kInActivityAnnounce;
    return listed && activity->isOpen() && hasRedPointForActivity(*activity);
  });
}

std::pair<StaminaRewardTimeStatus, bool> ActivitySystem::isCanGetStamina(const Value& time, int order) const {
  const auto* meals = dynamic_cast<const FreeStaminaActivity*>(getActivityByType("FreeStamina"));
  if (!meals) return {StaminaRewardTimeStatus::kTaken, false};
  const StaminaRewardTimeStatus status = meals->getTimeStatus(time, order);
  return {status, status == StaminaRewardTimeStatus::kMissed};
}

void ActivitySystem::markSeen(const BaseActivity& activity) const {
  if (const int tier = tierOf(activity)) client().storage().set(activity.getRunId() + client().noteId(), tier);
  notesOf(client()).set(activity.getSeenKey(), world().get<TimeUtil>().now());
  dispatch(EVT_REDPOINT_REFRESH);
}

void ActivitySystem::requestDoActivity(const std::string& id, Value param, Done done, std::function<void()> failed,
                                       Service::Waiting waiting) {
  requestDo({.activityId = id, .param = std::move(param)}, std::move(done), std::move(failed), waiting);
}

void ActivitySystem::requestDoChildActivity(const std::string& parentId, const std::string& childId, Value param,
                                            Done done, std::function<void()> failed) {
  requestDo({parentId, childId, std::move(param)}, std::move(done), std::move(failed), Service::Waiting::Shown);
}

void ActivitySystem::requestDo(const protocol::activity::DoActivity& asked, Done done, std::function<void()> failed,
                               Service::Waiting waiting) {
  get<ActivityService>().requestDoActivity(
      asked,
      [this, id = asked.childId.value_or(asked.activityId), param = asked.param, done = std::move(done),
       failed](const Value& answer) {
        if (!Service::succeeded(answer)) {
          if (failed) failed();
          return;
        }
        if (done) done(answer);
        dispatch(EVT_ACTIVITY_DOACTIVITY_SUCC, {id, param, answer});
      },
      failed, waiting);
}

void ActivitySystem::requestActicityById(const std::string& id, Done done) {
  const auto waiting = done ? Service::Waiting::Shown : Service::Waiting::Hidden;
  get<ActivityService>().requestActivityById(
      {.activityId = id},
      [this, id, done = std::move(done)](const Value& answer) {
        if (!Service::succeeded(answer)) return;
        if (done) done(answer);
        dispatch(EVT_ACTIVITY_REQUESTBYID_SUCC, {id, {}, answer});
      },
      waiting);
}

void ActivitySystem::requestChildActivityById(const std::string& parentId, const std::string& childId,
                                              std::function<void()> done) {
  const auto waiting = done ? Service::Waiting::Shown : Service::Waiting::Hidden;
  get<ActivityService>().requestActivityById(
      {parentId, childId},
      [done = std::move(done)](const Value& answer) {
        if (Service::succeeded(answer) && done) done();
      },
      waiting);
}

void ActivitySystem::showRewards(const Value& answer) {
  const auto rewards = readFields<Rewards>(answer["data"]["rewards"]);
  if (!rewards.empty()) popup(kGetRewardView, {.rewards = rewards});
}

void ActivitySystem::tryEnter(const std::string& id) {
  const BaseActivity* activity = getActivityById(id);
  if (!activity || !activity->isOpen()) return showTip(text("Activity_Over"));
  markSeen(*activity);
  // MiniGameSystem opens the right game, or says why none can be played.
  if (activity->getType() == "MINIGAME") return get<MiniGameSystem>().tryEnterByActivity(id);
  client().open(get<ActivityPages>().routeTo(*activity));
}

}  // namespace qel
