#pragma once

#include <functional>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/common/CountChoice.h"

namespace qel {

/// Lets the player choose a number: a slider between the buttons minus and plus, which may be held, and a button for
/// the largest number.
///
///   _amount = &bindWidget<CountSliderWidget>("main.amount", {.choice = {most, most, 1},
///                                                            .changed = [this] { refresh(); }});
class CountSliderWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/CountSliderWidget.csb";
  struct Data {
    CountChoice choice;
    /// Called when the player has changed the count, not for `setChoice`.
    std::function<void()> changed;
    // How much a tap on minus or plus changes the count.
    int step = 1;
    /// Called for a tap on plus when the count can't grow. Without this function a tip says so.
    std::function<void()> full = {};
  };
  CountSliderWidget(Client& client, Node& view, Data data);

  const CountChoice& choice() const { return _data.choice; }
  int count() const { return static_cast<int>(_data.choice.count); }
  void setChoice(const CountChoice& choice);

 private:
  void bindStep(const char* button, int by, std::function<void()> refused);
  void choose(int by);
  void refresh();
  Data _data;
};

}  // namespace qel
