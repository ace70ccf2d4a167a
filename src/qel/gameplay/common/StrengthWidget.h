#pragma once

#include <cstdint>

#include "qel/base/BaseWidget.h"

namespace qel {

/// Shows how strong a hero is, and how strong the next upgrade would make the hero. An increase is animated. Bind the
/// widget to the layout "StrengthWidget.csb".
class StrengthWidget : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;

  /// `then` is the strength after the next upgrade, 0 when there is none.
  void show(std::int64_t now, std::int64_t then = 0);
  /// Call this before showing another hero, so that nothing is counted up from the last hero's strength.
  void forget() { _shown = -1; }

 private:
  // The strength that is shown now; -1 for none.
  std::int64_t _shown = -1;
};

}  // namespace qel
