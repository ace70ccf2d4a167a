#pragma once

#include <functional>

#include "common/Owner.h"

namespace qel {

class Node;

/// Calls back when a finger has rested on a node for `delay` seconds, and then every `interval` seconds while it stays;
/// with an interval of 0 only once. Such a touch no longer counts as a tap. A finger that moves on, or a list that
/// scrolls, ends it.
[[nodiscard]] Connection onHold(Node& node, std::function<void()> callback, float delay = 0.4f, float interval = 0);

}  // namespace qel
