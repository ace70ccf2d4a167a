#pragma once

#include <cstdint>

namespace qel {

class Node;
class ScreenPart;

/// Shows for a moment, over the middle of `over`, how much stamina the player has gained.
void playEnergyGain(ScreenPart& screen, Node& over, std::int64_t amount);

}  // namespace qel
