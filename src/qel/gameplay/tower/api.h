#pragma once

#include "qel/base/View.h"

namespace qel {

/// The screen with the player's present floor. A link to it loads the floor first.
inline constexpr View<> kInfiniteTowerView{"InfiniteTowerView"};

}  // namespace qel
