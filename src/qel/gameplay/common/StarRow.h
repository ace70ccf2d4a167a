#pragma once

namespace qel {

class Node;

/// Fills a row of a layout with a hero's stars; those that it can still get stand there in the dark. The newest one can
/// be dropped into its place.
void showStars(Node& row, int stars, int most, float size = 28, bool newest = false);

}  // namespace qel
