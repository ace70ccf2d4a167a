#include "qel/gameplay/activity/ActivityView.h"

#include <algorithm>

#include "qel/base/Events.h"
#include "qel/gameplay/activity/api.h"

namespace qel {

template <class Base>
void ActivityView<Base>::follow() {
  if constexpr (std::is_same_v<Base, QelPopupViewMediator>) {
    this->setText("main.title", activity()->getTitle());
    this->setText("main.desc", activity()->getDesc());
  }
  this->template mapEvent<ActivityEvent>(EVT_ACTIVITY_CLOSE, [this](const ActivityEvent& event) {
    if (event.activityId != _id) return;
    if (this->view().shown()) this->showTip(overText());
    leave();
    // Until the view is gone it must not show the activity's next run, whose data it doesn't know.
    _id.clear();
  });
  this->template mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) {
    if (activity()) refresh();
  });
  this->every(1, [this] {
    if (activity()) showTime();
  });
  showTime();
}

template <class Base>
void ActivityView<Base>::adjustLayout(const ViewFrame& frame) {
  Base::adjustLayout(frame);
  constexpr float kStageHeight = 640;
  const float wall = std::max(0.0f, frame.height - kStageHeight);
  Node* place = this->view().find("backgroundBG");
  // A plain backdrop, which no layout has placed, fills the screen already.
  if (!place || !place->layoutRules() || wall == 0) return;
  place->setSize({place->size().width, place->size().height + wall});
  place->setPosition(place->position() - Vec2{0, wall / 2});
}

template <class Base>
void ActivityView<Base>::leave() {
  if constexpr (std::is_same_v<Base, QelPopupViewMediator>)
    this->close();
  else
    this->dismiss();
}

template <class Base>
void ActivityView<Base>::showTime() {
  if constexpr (std::is_same_v<Base, QelPopupViewMediator>) this->setText("main.time", timeLeft());
}

template <class Base>
void ActivityView<Base>::act(int operation, Value param, std::function<void(const Value& answer)> done) {
  if (!param.isMap()) param = Value::map();
  param.set("doActivityType", operation);
  if (param == _asked) return;
  _asked = param;
  _system.requestDoActivity(_id, std::move(param), this->bind([this, done = std::move(done)](const Value& answer) {
    // Not `= {}`, because clang then makes an argument that is never destroyed in a lambda of a template.
    _asked = Value();
    if (done) done(answer);
  }),
                            this->bind([this] { _asked = Value(); }));
}

template class ActivityView<QelPopupViewMediator>;
template class ActivityView<QelAreaViewMediator>;

}  // namespace qel
