#pragma once

#include <cstdint>

#include "qel/base/BaseWidget.h"

namespace qel {

/// How strong a hero is, and how strong the next step would make it; what it has just gained is counted up. The layout
/// "StrengthWidget.csb" is what it is bound to.
class StrengthWidget : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;

  /// `then` is how the next step would leave it, 0 when there is none.
  void show(std::int64_t now, std::int64_t then = 0);
  /// Somebody else's numbers come: nothing is counted from one to the other.
  void forget() { _shown = -1; }

 private:
  std::int64_t _shown = -1;
};

}  // namespace qel
