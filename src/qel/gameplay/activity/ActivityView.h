#pragma once

#include <functional>
#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/activity/api.h"

namespace qel {

/// Base of the views that show one activity, as a popup (ActivityPage) or as a full screen (ActivityScreen). It shows
/// the activity's title, its description and how long it still runs, and closes when the activity ends.
///
///   class MyActivityMediator : public ActivityPage {
///    public:
///     using ActivityPage::ActivityPage;
///     void enterWithData(const OpenActivity& data) { if (begin<MyActivity>(data)) refresh(); }
template <class Base>
class ActivityView : public Base {
 public:
  using Base::Base;
  /// Makes the background as high as the screen, so that the front of the painted stage stays at the lower edge.
  void adjustLayout(const ViewFrame& frame) override;

 protected:
  /// Must be called first. When the activity is over already, or isn't of this kind because a link has named another
  /// one, closes the view and returns false.
  template <class Kind = BaseActivity>
  bool begin(const OpenActivity& data) {
    _id = data.activityId;
    const bool isRight = dynamic_cast<const Kind*>(activity());
    isRight ? follow() : leave();
    return isRight;
  }
  /// Called when the player's data has changed.
  virtual void refresh() {}
  /// Called once a second while the activity runs.
  virtual void showTime();
  /// The moment up to which the view shows the time that is left, in server ms; 0 for the end of the activity.
  virtual std::int64_t closes() const { return 0; }
  /// The tip that a player reads whose view closes because the activity ends.
  virtual std::string overText() const { return this->text("Activity_Over"); }
  /// The time that is left, as a text.
  std::string timeLeft() const { return _system.getTimeLeftText(_id, closes()); }
  /// Closes the view.
  void leave();
  void showRewardView(const Value& answer) { _system.showRewards(answer); }
  /// The activity's model, or null once the activity is over. Call this again after each change of the player's data,
  /// because that may delete the model.
  const BaseActivity* activity() const { return _system.getActivityById(_id); }
  template <class Kind>
  const Kind& activityAs() const {
    return dynamic_cast<const Kind&>(*activity());
  }

  /// Requests an operation of the activity, such as BaseActivity::kClaim, with its parameters. Until the answer comes,
  /// the same request isn't sent again, so a second tap does nothing.
  void act(int operation, Value param = {}, std::function<void(const Value& answer)> done = {});
  /// Like act(), and then shows the rewards that the answer has.
  void actForReward(int operation, Value param = {}) {
    act(operation, std::move(param), [this](const Value& answer) { showRewardView(answer); });
  }

  ActivitySystem& _system = this->template get<ActivitySystem>();
  std::string _id;

 private:
  void follow();

  // The parameters of the request whose answer hasn't come yet; null for none.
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
