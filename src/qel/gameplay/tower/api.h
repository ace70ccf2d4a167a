#pragma once

#include "qel/base/View.h"

namespace qel {

/// The floor that one has climbed to. Links go through InfiniteTowerSystem, which asks the server first.
inline constexpr View<> kInfiniteTowerView{"InfiniteTowerView"};

}  // namespace qel
