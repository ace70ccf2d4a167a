#pragma once

#include "common/Value.h"
#include "qel/base/View.h"

namespace qel {

class GridActions;

/// A panel that the server asks to show over a map of cells: a question with several options, or rewards.
///
///   popup(kMythInteractiveView, {effect["panel"], &_actions});
struct GridPanel {
  // {type, name, desc, option, cost, rewards, img, pos}
  Value panel;
  /// Sends the player's answer.
  GridActions* actions = nullptr;
  FIELDS(panel)
};
inline constexpr Popup<GridPanel> kMythInteractiveView{"mythInteractiveView"};
inline constexpr Popup<GridPanel> kMythGetRewardView{"mythGetRewardView"};

}  // namespace qel
