#pragma once

#include <string>

#include "engine/Geometry.h"

namespace qel {

class GeneralRandom;
class Node;

/// Lets something that was picked up on a map of patches fly to `home`, the node of the screen that counts it. With
/// `many`, seven pieces fly out of a small burst, and `home` lights up at each. Without `home` the picture only rises.
void flyToCounter(Node& screen, Vec2 from, const std::string& picture, Node* counter, bool many);

/// Lets 36 coins fly to `home`. They turn as they fly, each on a way of its own.
void flyCoinsToCounter(Node& screen, Vec2 from, Node& counter, GeneralRandom& random);

}  // namespace qel
