#pragma once

namespace qel {

class Node;

/// Fills a row of a layout with a hero's stars. Up to `most`, those that the hero can still get are dark. `newest`
/// animates the last one that the hero has.
void showStars(Node& row, int stars, int most, float size = 28, bool newest = false);

}  // namespace qel
