#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "protocol/activity.h"
#include "qel/base/Service.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/activity/model/FreeStaminaActivity.h"

namespace qel {

struct ActivityEvent {
  std::string activityId;
  Value param, response;
};
/// The server has carried out an operation of an activity.
inline constexpr Event<ActivityEvent> EVT_ACTIVITY_DOACTIVITY_SUCC{"EVT_ACTIVITY_DOACTIVITY_SUCC"};
/// The latest data of an activity has come, for which requestActicityById has asked.
inline constexpr Event<ActivityEvent> EVT_ACTIVITY_REQUESTBYID_SUCC{"EVT_ACTIVITY_REQUESTBYID_SUCC"};
/// An activity is over, so screens that show it close.
inline constexpr Event<ActivityEvent> EVT_ACTIVITY_CLOSE{"EVT_ACTIVITY_CLOSE"};
/// A new day has begun, so screens of activities refresh.
inline constexpr Event<> EVT_ACTIVITY_RESET{"EVT_ACTIVITY_RESET"};
/// The data of any activity has changed.
inline constexpr Event<> EVT_ACTIVITY_REFRESH{"EVT_ACTIVITY_REFRESH"};

/// The activities that run for the player: their data, their red points and their requests.
class ActivitySystem : public Actor {
 public:
  explicit ActivitySystem(Client& client);
  using Done = std::function<void(const Value& answer)>;

  const ActivityList& getActivityList() const { return world().get<ActivityList>(); }
  const BaseActivity* getActivityById(std::string_view id) const { return getActivityList().getActivityById(id); }
  /// The first activity with that "Type" or "UI", or null. Other screens know some activities by their "UI".
  const BaseActivity* getActivityByType(std::string_view type) const;
  std::vector<const BaseActivity*> getActivitysByType(std::string_view type) const {
    return getActivityList().getActivitysByType(type);
  }
  bool isActivityOpen(std::string_view id) const;
  /// Whether the activity's time has passed. An activity that a server switch has closed is neither open nor over.
  bool isActivityOver(std::string_view id) const;
  /// Milliseconds until the activity ends, or until `endTime`, in server ms, if that is not 0.
  std::int64_t getActivityRemainTime(std::string_view id, std::int64_t endTime = 0) const;
  /// The time that getActivityRemainTime() returns as a text, such as "Still 2d 04:10".
  std::string getTimeLeftText(std::string_view id, std::int64_t endTime = 0) const;
  /// Whether the activity has a reward to take, or something new that the player has not looked at yet.
  bool hasRedPointForActivity(const BaseActivity& activity) const;
  /// Whether the player can take a reward. For a ranking: whether the player has reached a higher tier than its page
  /// has shown on this device.
  bool hasRewardToGet(const BaseActivity& activity) const;
  /// Whether any activity that kActivityMainView lists has a red point. All other activities show their red points at
  /// their own entrances.
  bool hasRedPoint() const;
  /// The state of a meal of FreeStaminaActivity at this hour, and whether the player can still buy the meal for
  /// diamonds. `time` and `order` are the meal's "Time" and "Order".
  std::pair<StaminaRewardTimeStatus, bool> isCanGetStamina(const Value& time, int order) const;

  /// Sends an operation of an activity, which `param` names in "doActivityType". After a success `done` runs and
  /// EVT_ACTIVITY_DOACTIVITY_SUCC is sent; otherwise `failed` runs. With Waiting::Hidden the player doesn't have to
  /// wait: for requests that no tap has caused.
  void requestDoActivity(const std::string& id, Value param, Done done = {}, std::function<void()> failed = {},
                         Service::Waiting waiting = Service::Waiting::Shown);
  /// Asks for an activity's latest data. The player only has to wait for the answer if there is a callback.
  void requestActicityById(const std::string& id, Done done = {});
  /// Like requestDoActivity, for a part of another activity. The event has the part's id.
  void requestDoChildActivity(const std::string& parentId, const std::string& childId, Value param, Done done = {},
                              std::function<void()> failed = {});
  void requestChildActivityById(const std::string& parentId, const std::string& childId, std::function<void()> done);
  /// Shows the rewards that the answer to an operation holds, if there are any.
  void showRewards(const Value& answer);
  /// Opens the activity's page; see ActivityPages.
  void tryEnter(const std::string& id);
  /// Must be called when an activity's page opens. From then on the news of the activity counts as seen.
  void markSeen(const BaseActivity& activity) const;

 private:
  void requestDo(const protocol::activity::DoActivity& asked, Done done, std::function<void()> failed,
                 Service::Waiting waiting);
  void checkActivityState();
  // The activities that ran when the player's data changed last, by id, with the ends of these runs.
  std::map<std::string, std::int64_t> _running;
  // Server seconds when the player's data changed last; 0 before the first time.
  std::int64_t _day = 0;
  // What hasRedPoint() returned when it was last checked.
  bool _hadRedPoint = false;
};

}  // namespace qel
