#pragma once

#include <optional>

namespace qel {

class Node;
struct Touch;

/// What a touch on a hero means on screens where the player sets up a team.
enum class HeroTouch { None, Tap, Carry, Drop, Cancel };

/// Decides what a touch on a hero means. `carrier` is the finger that is dragging a hero already; until it is lifted,
/// touches of other fingers mean nothing. `fromBench`: the hero is in a list that scrolls sideways, so only an upward
/// drag takes the hero out.
HeroTouch heroTouch(Node& node, const Touch& touch, std::optional<int> carrier, bool fromBench);

}  // namespace qel
