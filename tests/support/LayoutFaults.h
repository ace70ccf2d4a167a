#pragma once

#include <string>
#include <vector>

namespace qel {

class Node;

/// Faults in the layout of a view as it is shown now, a line each: texts that are cut off or too small to read, buttons
/// too small for a thumb, and nodes that lie over each other or beyond the screen.
std::vector<std::string> findLayoutFaults(Node& view);

}  // namespace qel
