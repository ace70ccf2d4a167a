#pragma once

#include "engine/Geometry.h"

namespace qel {

class Node;

/// Animations for nodes that appear on a screen. They end where the layout puts the node. If its texts have just
/// changed, update the layout first, because otherwise the animation ends at the old place.
namespace Movements {

/// Lets the node drop to its place from above and swing.
void dropIn(Node& node, float delay = 0);
/// Slides the node to its place. `from` is the offset at which it starts.
void slideIn(Node& node, Vec2 from, float delay = 0);
/// Slides the children of a page to their places, one after the other. `from` is the offset at which each starts.
void riseInTurn(Node& page, Vec2 from = {0, -100});
/// Makes the node larger for a moment, to show that something has improved.
void pop(Node& node);

}  // namespace Movements
}  // namespace qel
