#pragma once

#include <functional>
#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/activity/api.h"

namespace qel {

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
  /// As in a fight, a higher screen shows more wall above the stage, whose front stays at the foot.
  void adjustLayout(const ViewFrame& frame) override;

 protected:
  /// False, and closed, when it is over already.
  bool begin(const OpenActivity& data);
  /// The player's data have changed.
  virtual void refresh() {}
  /// Once a second, while it runs.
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

class ActivityScreen : public ActivityView<QelAreaViewMediator> {
 public:
  using ActivityView::ActivityView;
  Value whereabouts() const override { return writeFields(OpenActivity{_id}); }
};

}  // namespace qel
