#pragma once

#include <cstdint>

#include "qel/base/BaseWidget.h"

namespace qel {

/// Counts the strength of a team or hero from its old number to the new one, shows the difference, and disappears.
///   showCombatChange(*this, {.curCombat = before, .targetCombat = after});
class CombatChangeWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/CombatChangeWidget.csb";
  struct Data {
    std::int64_t curCombat = 0;
    std::int64_t targetCombat = 0;
  };
  CombatChangeWidget(Client& client, Node& view, Data data);
  /// May be called again while it still runs; it then goes on from the number that shows.
  void runAnim(Data data);

 private:
  std::int64_t _shown = 0;
};

/// Adds the widget in front of everything on the screen. Replaces one that still runs there.
CombatChangeWidget& showCombatChange(ScreenPart& screen, CombatChangeWidget::Data data);
/// Removes the widget at once if it still runs on the screen.
void endCombatChange(ScreenPart& screen);

/// Lets a label count from one number to another; a new run ends the old one.
void countUp(Label& label, std::int64_t from, std::int64_t to, float seconds = 0.6f);

}  // namespace qel
