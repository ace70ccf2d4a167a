#pragma once

#include <string>
#include <vector>

#include "support/TestClient.h"

namespace qel {

/// What a finger would find out: buttons that nobody listens to, listeners without a size, and those that lie under
/// something else. Whatever can be seen of the view on top is touched, and each touch taken back before it is a tap.
std::vector<std::string> findDeadButtons(TestClient& client, Node& view);

}  // namespace qel
