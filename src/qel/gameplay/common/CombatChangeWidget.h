#pragma once

#include <cstdint>

#include "qel/base/BaseWidget.h"

namespace qel {

/// Shows how the strength of a team or hero runs from one number to another, with what it gained, and goes.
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

/// In front of all else on that screen, and in place of one that still runs there.
CombatChangeWidget& showCombatChange(ScreenPart& screen, CombatChangeWidget::Data data);
/// At once, if one runs there.
void endCombatChange(ScreenPart& screen);

/// Lets a label count from one number to another; a new run ends the old one.
void countUp(Label& label, std::int64_t from, std::int64_t to, float seconds = 0.6f);

}  // namespace qel
