#pragma once

#include <cstdint>

namespace qel {

class Node;
class ScreenPart;

/// Shows over the middle of a node how much stamina has just come, and goes by itself.
void playPepGain(ScreenPart& screen, Node& over, std::int64_t amount);

}  // namespace qel
