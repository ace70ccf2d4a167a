#pragma once

namespace qel {

class Node;

/// Shows a clip of the guide, with a march or with the way home, in the colours of the player's camp and of a rival.
void colourGuideClip(Node& clip, int camp);

}  // namespace qel
