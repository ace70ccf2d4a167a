#pragma once

namespace qel {

class Node;
struct Touch;

/// What a touch on a hero means on screens where the player sets up a team.
enum class HeroTouch { None, Tap, Carry, Drop, Cancel };

/// Decides what a touch on a hero means. `carrying`: the player is dragging the hero already. `fromBench`: the hero is
/// in a list that scrolls sideways, so only an upward drag takes the hero out.
HeroTouch heroTouch(Node& node, const Touch& touch, bool carrying, bool fromBench);

}  // namespace qel
