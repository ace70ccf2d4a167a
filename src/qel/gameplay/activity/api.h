#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/activity/model/FreeStaminaActivity.h"

/// What runs this week, for other features. How to add an activity: README.md beside this.
namespace qel {

struct OpenActivity {
  std::string activityId;
  template <class F>
  void fields(F& f) {
    f("activityId", activityId);
  }
};
/// The week on a washing line.
inline constexpr View<> kActivityMainView{"ActivityMainView"};
/// One activity in words, with its way: for kinds without a page of their own.
inline constexpr View<OpenActivity> kGameBoardActivityView{"GameBoardActivityView"};

/// Things to do, each with its reward: for every kind whose model is a TaskActivity.
inline constexpr View<OpenActivity> kTaskActivityView{"TaskActivityView"};

/// Odd stones, a page beside the casting of costumes.
inline constexpr View<> kPotentialTreasureView{"PotentialTreasureView"};
/// There is a stone to break for nothing, or the player has never seen them.
bool hasPotentialTreasureRedPoint(Client& client);
/// They lie there now, and whoever runs the game has not closed them.
bool isPotentialTreasureOpen(Client& client);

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
  bool isActivityOver(std::string_view id) const { return !isActivityOpen(id); }
  /// Server ms until its end, or until another time.
  std::int64_t getActivityRemainTime(std::string_view id, std::int64_t endTime = 0) const;
  /// "Still 2d 04:10"
  std::string getTimeLeftText(std::string_view id, std::int64_t endTime = 0) const;
  bool hasRedPointForActivity(const BaseActivity& activity) const;
  bool hasRedPoint() const;
  /// For a meal of the free stamina: where its time stands, and whether diamonds still bring it back.
  std::pair<StaminaRewardTimeStatus, bool> isCanGetStamina(const Value& time, int order) const;

  /// What a page asks for: `param` names the operation in "doActivityType". Both answers come on success alone;
  /// `failed` otherwise.
  void requestDoActivity(const std::string& id, Value param, Done done = {}, std::function<void()> failed = {});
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
  void requestDo(Value params, const std::string& id, Done done, std::function<void()> failed);
  std::string seenKey(const BaseActivity& activity) const;
  void checkActivityState();
  std::vector<std::string> _running;
  std::int64_t _day = 0;
};

/// Which view shows an activity, by the "UI" of its row. Each kind adds its own; the others are shown in words.
class ActivityPages : public Actor {
 public:
  using Actor::Actor;
  void add(std::string ui, const View<OpenActivity>& view) { _views.insert_or_assign(std::move(ui), view); }
  const View<OpenActivity>& viewOf(const BaseActivity& activity) const {
    const auto found = _views.find(activity.getUI());
    return found == _views.end() ? kGameBoardActivityView : found->second;
  }

 private:
  std::map<std::string, View<OpenActivity>, std::less<>> _views;
};

/// Base of what shows one activity, a popup (ActivityPage) or a full screen (ActivityScreen): its title, its words, how
/// long it still runs. It closes with its activity.
///
///   class MyActivityMediator : public ActivityPage {
///    public:
///     using ActivityPage::ActivityPage;
///     void enterWithData(const OpenActivity& data) { if (begin(data)) refresh(); }
template <class Base>
class ActivityView : public Base {
 public:
  using Base::Base;

 protected:
  /// The operation that most kinds need alone: to claim, to swap, to answer.
  static constexpr int kClaim = 101;

  /// False, and closed, when it is over already.
  bool begin(const OpenActivity& data);
  /// The player's data have changed.
  virtual void refresh() {}
  /// Once a second.
  virtual void showTime();
  /// Server ms until when something can be done; 0 for as long as it runs.
  virtual std::int64_t closes() const { return 0; }
  std::string timeLeft() const { return _system.getTimeLeftText(_id, closes()); }
  void leave();
  void showRewardView(const Value& answer) { _system.showRewards(answer); }
  /// Ask anew after every change: it may be gone by then.
  const BaseActivity* activity() const { return _system.getActivityById(_id); }
  template <class Kind>
  const Kind& activityAs() const {
    return static_cast<const Kind&>(*activity());
  }

  /// Asks for an operation of its kind, with what that needs besides. Until the answer comes, a hasty second tap asks
  /// for nothing more.
  void act(int operation, Value param = {}, std::function<void(const Value& answer)> done = {});
  /// The same, and shows what it brought.
  void actForReward(int operation, Value param = {}) {
    act(operation, std::move(param), [this](const Value& answer) { showRewardView(answer); });
  }

  ActivitySystem& _system = this->template get<ActivitySystem>();
  std::string _id;

 private:
  Value _asked;
};
extern template class ActivityView<QelPopupViewMediator>;
extern template class ActivityView<QelAreaViewMediator>;
using ActivityPage = ActivityView<QelPopupViewMediator>;
using ActivityScreen = ActivityView<QelAreaViewMediator>;

}  // namespace qel
