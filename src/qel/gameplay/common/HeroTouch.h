#pragma once

namespace qel {

class Node;
struct Touch;

/// What a finger on a hero means where teams are lined up.
enum class HeroTouch { None, Tap, Carry, Drop, Cancel };

/// A hero that is carried has the finger for itself. Sideways a bench moves along instead, and only upward a hero
/// leaves it.
HeroTouch heroTouch(Node& node, const Touch& touch, bool carrying, bool fromBench);

}  // namespace qel
