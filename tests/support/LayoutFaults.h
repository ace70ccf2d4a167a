#pragma once

#include <string>
#include <vector>

namespace qel {

class Node;

/// What a player would stumble over on a screen as it stands now, a line each: texts that are cut off or too small to
/// read, buttons too small for a thumb, things that lie over each other or beyond the screen.
std::vector<std::string> findLayoutFaults(Node& view);

}  // namespace qel
