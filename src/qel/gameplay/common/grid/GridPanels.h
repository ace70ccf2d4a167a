#pragma once

#include "common/Value.h"
#include "qel/base/View.h"

namespace qel {

class GridActions;

/// A panel that the server asks to show over a map of patches: somebody's request, or what is to be had.
///
///   popup(kMythInteractiveView, {effect["panel"], &_actions});
struct GridPanel {
  // {type, name, desc, option, cost, rewards, img, pos}
  Value panel;
  /// Where the player's answer goes.
  GridActions* actions = nullptr;
  FIELDS(panel)
};
inline constexpr Popup<GridPanel> kMythInteractiveView{"mythInteractiveView"};
inline constexpr Popup<GridPanel> kMythGetRewardView{"mythGetRewardView"};

}  // namespace qel
