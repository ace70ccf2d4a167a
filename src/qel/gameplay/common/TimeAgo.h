#pragma once

#include <cstdint>
#include <string>

#include "legs/World.h"

namespace qel {

/// "2 h ago", as lists of what has happened say it. Server seconds.
std::string timeAgo(World& world, std::int64_t timestamp);

}  // namespace qel
