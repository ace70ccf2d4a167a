#pragma once

#include <cstdint>
#include <string_view>

#include "engine/Geometry.h"

namespace qel {

class Node;

/// Numbers and words that jump up over a fighter and drop away. Each node removes itself.
namespace BattleNumbers {

/// `weight` from 0 to 1 makes it larger; `side` is where it drops to.
void showHurt(Node& layer, Vec2 at, double amount, float weight, float side);
/// A critical hit bursts: a paper star with the number and the word.
void showCritical(Node& layer, Vec2 at, double amount, float weight, std::string_view word);
void showHealing(Node& layer, Vec2 at, double amount);
/// "Blocked", "+2", the name of a state.
void showWord(Node& layer, Vec2 at, std::string_view word, Color color, float size = 18);

}  // namespace BattleNumbers
}  // namespace qel
