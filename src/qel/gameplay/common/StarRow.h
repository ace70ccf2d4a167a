#pragma once

namespace qel {

class Node;

/// Shows a hero's stars in a row of a layout. The row has `most` stars, of which those that the hero doesn't have yet
/// are dark. `newest` animates the last star that the hero has.
void showStars(Node& row, int stars, int most, float size = 28, bool newest = false);

}  // namespace qel
