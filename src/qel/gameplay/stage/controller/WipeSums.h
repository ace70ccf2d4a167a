#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// The rewards of one fight in the order that players want: hero pieces first, then items by quality.
Rewards inWipeOrder(World& world, Rewards rewards);
/// How many of an item all runs gave.
std::int64_t countOf(const std::vector<Rewards>& runs, std::string_view itemId);

}  // namespace qel
