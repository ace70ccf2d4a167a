#pragma once

#include <string>

#include "engine/Geometry.h"

namespace qel {

class Node;

/// What was picked up on a map of patches flies to where the player keeps it: `home`, a node of the screen. What counts
/// in many pieces comes as seven of them. What is kept nowhere, with a null `home`, only rises.
void flyHome(Node& screen, Vec2 from, const std::string& picture, const Node* home, bool many);

}  // namespace qel
