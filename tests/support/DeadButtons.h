#pragma once

#include <string>
#include <vector>

#include "support/TestClient.h"

namespace qel {

/// Faults of buttons that only show when somebody touches them, a line each: buttons that nobody listens to, listeners
/// without a size, and buttons that lie under something else. Touches all of `view`, which must be the view on top, and
/// cancels each touch before it becomes a tap.
std::vector<std::string> findDeadButtons(TestClient& client, Node& view);

}  // namespace qel
