#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// Sorts the rewards of a sweep for the screen: hero pieces first, then items by quality.
Rewards inWipeOrder(World& world, Rewards rewards);
/// How many of an item all runs of a sweep gave together.
std::int64_t countOf(const std::vector<Rewards>& runs, std::string_view itemId);

}  // namespace qel
