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
  /// On a higher screen the background grows with it, as in fights, so that the stage's front stays at the lower edge.
  void adjustLayout(const ViewFrame& frame) override;

 protected:
  /// Must be called first. When the activity is over already, closes the view and returns false.
  bool begin(const OpenActivity& data);
  /// Called when the player's data has changed.
  virtual void refresh() {}
  /// Called once a second while the activity runs.
  virtual void showTime();
  /// Server ms until which the player can do something; 0 for the end of the activity.
  virtual std::int64_t closes() const { return 0; }
  std::string timeLeft() const { return _system.getTimeLeftText(_id, closes()); }
  void leave();
  void showRewardView(const Value& answer) { _system.showRewards(answer); }
  /// Null once the activity is over. Must be asked for anew after each change of data, because that may delete it.
  const BaseActivity* activity() const { return _system.getActivityById(_id); }
  template <class Kind>
  const Kind& activityAs() const {
    return static_cast<const Kind&>(*activity());
  }

  /// Sends an operation of the activity's kind, with the parameters that it needs. Until the answer comes, a second tap
  /// doesn't send the same again.
  void act(int operation, Value param = {}, std::function<void(const Value& answer)> done = {});
  /// Like act, and shows the rewards.
  void actForReward(int operation, Value param = {}) {
    act(operation, std::move(param), [this](const Value& answer) { showRewardView(answer); });
  }

  ActivitySystem& _system = this->template get<ActivitySystem>();
  std::string _id;

 private:
  // The parameters of the request that is under way.
  Value _asked;
};
extern template class ActivityView<QelPopupViewMediator>;
extern template class ActivityView<QelAreaViewMediator>;
using ActivityPage = ActivityView<QelPopupViewMediator>;

class ActivityScreen : public ActivityView<QelAreaViewMediator> {
 public:
  using ActivityView::ActivityView;
  Value linkParameters() const override { return writeFields(OpenActivity{_id}); }
};

}  // namespace qel
