#pragma once

#include <string>

#include "engine/Geometry.h"

namespace qel {

class GeneralRandom;
class Node;

/// Lets the picture of something that the player has picked up on a map of cells fly to `counter`, the node that shows
/// how much of it he has. With `many`, seven pictures fly one after another, and `counter` lights up at each. Without
/// `counter` the picture only rises.
void flyToCounter(Node& screen, Vec2 from, const std::string& picture, Node* counter, bool many);

/// Lets 36 spinning coins fly to `counter`, each on a way of its own.
void flyCoinsToCounter(Node& screen, Vec2 from, Node& counter, GeneralRandom& random);

}  // namespace qel
