#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "legs/World.h"

namespace qel {

/// "2 h ago", for lists of what has happened. `timestamp` is in server seconds.
std::string timeAgo(World& world, std::int64_t timestamp);
/// Writes a duration in hours and minutes: "12 min", "2 h", "1 h 45 min".
std::string timeSpan(World& world, double seconds);
/// How long it takes until the player has `amount` of something that recovers with time, such as stamina. "" when he
/// has it already, or when it doesn't recover.
std::string timeUntilHeld(World& world, std::string_view itemId, std::int64_t amount);

}  // namespace qel
