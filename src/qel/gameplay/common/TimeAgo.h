#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "legs/World.h"

namespace qel {

/// "2 h ago", as lists of what has happened say it. Server seconds.
std::string timeAgo(World& world, std::int64_t timestamp);
/// "12 min", "2 h", "1 h 45 min"
std::string timeSpan(World& world, double seconds);
/// How long it takes until so many have come by themselves. Nothing when they are there, or never come.
std::string timeUntilHeld(World& world, std::string_view itemId, std::int64_t amount);

}  // namespace qel
