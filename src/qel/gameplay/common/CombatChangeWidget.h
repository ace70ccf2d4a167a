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
  /// May be called again while the animation runs. Then it counts on from the last `targetCombat`.
  void runAnim(Data data);

 private:
  // The last `targetCombat`.
  std::int64_t _shown = 0;
};

/// Adds a CombatChangeWidget in front of everything on the screen, in place of one whose animation still runs there.
CombatChangeWidget& showCombatChange(ScreenPart& screen, CombatChangeWidget::Data data);
/// Removes the screen's CombatChangeWidget at once, if its animation still runs.
void endCombatChange(ScreenPart& screen);

/// Animates a label that counts from one number to another. Ends an earlier animation of the same label.
void countUp(Label& label, std::int64_t from, std::int64_t to, float seconds = 0.6f);

}  // namespace qel
