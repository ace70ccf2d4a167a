#pragma once

#include <string>

#include "engine/Geometry.h"

namespace qel {

class GeneralRandom;
class Node;

/// Lets something that was picked up on a map of patches fly to `home`, the node of the screen that counts it. With
/// `many`, seven pieces fly out of a small burst, and `home` lights up at each. Without `home` the picture only rises.
void flyHome(Node& screen, Vec2 from, const std::string& picture, Node* home, bool many);

/// Lets 36 coins fly to `home`. They turn as they fly, each on a way of its own.
void showerCoins(Node& screen, Vec2 from, Node& home, GeneralRandom& random);

}  // namespace qel
