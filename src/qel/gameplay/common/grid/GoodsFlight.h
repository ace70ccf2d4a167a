#pragma once

#include <string>

#include "engine/Geometry.h"

namespace qel {

class GeneralRandom;
class Node;

/// What was picked up on a map of patches flies to where the player keeps it: `home`, a node of the screen. What counts
/// in many pieces comes as seven of them, out of a small burst, and the counter lights up at each. What is kept
/// nowhere, with a null `home`, only rises.
void flyHome(Node& screen, Vec2 from, const std::string& picture, Node* home, bool many);

/// Gold is a shower: 36 coins that turn as they fly, each on a way of its own.
void showerCoins(Node& screen, Vec2 from, Node& home, GeneralRandom& random);

}  // namespace qel
