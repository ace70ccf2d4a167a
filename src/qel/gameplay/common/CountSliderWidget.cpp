/*
 * Keeps one number in step with a slider and three buttons. Input changes the count in
 * `_data.choice`, then `refresh` redraws the controls and `changed` is called. `setChoice` also
 * redraws but leaves out that call. Buttons that can't move the count further are disabled, and
 * their `refused` signal leads to a tip or to `full`.
 */
#include "qel/gameplay/common/CountSliderWidget.h"

#include <algorithm>

#include "engine/Hold.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Slider.h"

namespace qel {

CountSliderWidget::CountSliderWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)) {
  keep(view.child<Slider>("slider").moved().connect([this](float percent) {
    const std::int64_t before = _data.choice.count;
    _data.choice.setPercent(percent);
    if (_data.choice.count != before) {
      refresh();
      if (_data.changed) _data.changed();
    }
    // `refresh` has moved the slider to the exact place of the count, but it has to stay under the finger.
    this->view().child<Slider>("slider").setPercent(percent);
  }));
  const auto full = [this] { _data.full ? _data.full() : showTip(text("Item_MaxNumber")); };
  // When there is nothing to choose, a tap on minus tells the same reason as a tap on plus.
  bindStep("minusbtn", -_data.step, [this] {
    if (_data.full && _data.choice.most <= 0) return _data.full();
    showTip(text("Item_MinNumber"));
  });
  bindStep("addbtn", _data.step, full);
  auto& most = view.child<Button>("maxbtn");
  // The step is the whole distance to the largest number: 7 when 3 of 10 are chosen. The cast to
  // int relies on `setChoice`, which caps both numbers at 1,000,000.
  onTap(most, [this] { choose(static_cast<int>(_data.choice.most - _data.choice.count)); });
  keep(most.refused().connect(full));
  setChoice(_data.choice);
}

void CountSliderWidget::bindStep(const char* name, int by, std::function<void()> refused) {
  auto& button = view().child<Button>(name);
  onTap(button, [this, by] { choose(by); });
  keep(button.refused().connect(std::move(refused)));
  keep(onHold(
      button, [this, by] { choose(by); }, 0.3f, 0.1f));
}

// The constructor passes `_data.choice` itself, so `choice` may be the very object that is written
// here. Each line may only read fields that still hold the caller's value.
void CountSliderWidget::setChoice(const CountChoice& choice) {
  _data.choice = choice;
  _data.choice.most = std::min(choice.most, CountChoice::kMost);
  _data.choice.count = std::min(choice.count, CountChoice::kMost);
  refresh();
}

void CountSliderWidget::choose(int by) {
  // Holding plus at the largest number ends here, so `changed` isn't called again and again for
  // the same count.
  if (!_data.choice.step(by)) return;
  refresh();
  if (_data.changed) _data.changed();
}

void CountSliderWidget::refresh() {
  const CountChoice& choice = _data.choice;
  auto& slider = view().child<Slider>("slider");
  slider.setPercent(choice.percent());
  slider.setEnabled(choice.most > choice.least);
  view().child<Button>("minusbtn").setEnabled(choice.count > choice.least);
  view().child<Button>("addbtn").setEnabled(choice.count < choice.most);
  view().child<Button>("maxbtn").setEnabled(choice.count < choice.most);
}

}  // namespace qel
