#pragma once

#include <functional>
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
inline constexpr Event<ActivityEvent> EVT_ACTIVITY_DOACTIVITY_SUCC{"EVT_ACTIVITY_DOACTIVITY_SUCC"};
inline constexpr Event<ActivityEvent> EVT_ACTIVITY_REQUESTBYID_SUCC{"EVT_ACTIVITY_REQUESTBYID_SUCC"};
/// It is over: screens that show it close.
inline constexpr Event<ActivityEvent> EVT_ACTIVITY_CLOSE{"EVT_ACTIVITY_CLOSE"};
/// A new day has begun: screens of activities read their data anew.
inline constexpr Event<> EVT_ACTIVITY_RESET{"EVT_ACTIVITY_RESET"};
inline constexpr Event<> EVT_ACTIVITY_REFRESH{"EVT_ACTIVITY_REFRESH"};

/// What runs for the player this week, what there is to do, and what is asked of the server about it.
class ActivitySystem : public Actor {
 public:
  explicit ActivitySystem(Client& client);
  using Done = std::function<void(const Value& answer)>;

  const ActivityList& getActivityList() const { return world().get<ActivityList>(); }
  const BaseActivity* getActivityById(std::string_view id) const { return getActivityList().getActivityById(id); }
  /// The first of that type, or with that "UI", by which other screens know some of them; or null.
  const BaseActivity* getActivityByType(std::string_view type) const;
  std::vector<const BaseActivity*> getActivitysByType(std::string_view type) const {
    return getActivityList().getActivitysByType(type);
  }
  bool isActivityOpen(std::string_view id) const;
  /// Its time has passed. One that whoever runs the game has closed is neither open nor over.
  bool isActivityOver(std::string_view id) const;
  /// Server ms until its end, or until another time.
  std::int64_t getActivityRemainTime(std::string_view id, std::int64_t endTime = 0) const;
  /// "Still 2d 04:10"
  std::string getTimeLeftText(std::string_view id, std::int64_t endTime = 0) const;
  bool hasRedPointForActivity(const BaseActivity& activity) const;
  /// One that waits to be taken; in a ranking a higher tier than its page has shown on this device.
  bool hasRewardToGet(const BaseActivity& activity) const;
  /// Something waits on the week's line or beside it. All others call from the entrance that leads to them.
  bool hasRedPoint() const;
  /// For a meal of the free stamina: where its time stands, and whether diamonds still bring it back.
  std::pair<StaminaRewardTimeStatus, bool> isCanGetStamina(const Value& time, int order) const;

  /// What a page asks for: `param` names the operation in "doActivityType". Both answers come on success alone;
  /// `failed` otherwise. What a page asks by itself, without a tap, is no reason to hold the player up.
  void requestDoActivity(const std::string& id, Value param, Done done = {}, std::function<void()> failed = {},
                         Service::Waiting waiting = Service::Waiting::Shown);
  /// Its data anew. Only who waits for the answer with a callback holds the player up.
  void requestActicityById(const std::string& id, Done done = {});
  /// The same for a part of another activity. The event names the part.
  void requestDoChildActivity(const std::string& parentId, const std::string& childId, Value param, Done done = {},
                              std::function<void()> failed = {});
  void requestChildActivityById(const std::string& parentId, const std::string& childId, std::function<void()> done);
  /// What an operation brought; nothing when that was nothing.
  void showRewards(const Value& answer);
  /// Its page; see ActivityPages.
  void tryEnter(const std::string& id);
  /// A page was opened: what is new there has been seen for today.
  void markSeen(const BaseActivity& activity) const;

 private:
  void requestDo(const protocol::activity::DoActivity& asked, Done done, std::function<void()> failed,
                 Service::Waiting waiting);
  void checkActivityState();
  std::vector<std::string> _running;
  std::int64_t _day = 0;
  // From the week's line.
  bool _calls = false;
};

}  // namespace qel
