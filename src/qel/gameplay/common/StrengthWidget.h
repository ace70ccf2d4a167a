#pragma once

#include <cstdint>

#include "qel/base/BaseWidget.h"

namespace qel {

/// Shows how strong a hero is, and how strong the next upgrade would make the hero. An increase is counted up. Bind it
/// to the layout "StrengthWidget.csb".
class StrengthWidget : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;

  /// `then` is the strength after the next upgrade, 0 when there is none.
  void show(std::int64_t now, std::int64_t then = 0);
  /// Call this before showing another hero, so that nothing is counted up from the last hero's strength.
  void forget() { _shown = -1; }

 private:
  std::int64_t _shown = -1;
};

}  // namespace qel
