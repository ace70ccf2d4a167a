#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/develop/model/recruit/Recruit.h"
#include "server/core/Server.h"

/// Draws for whoever has pools: recruiting, and activities with pools of their own.
namespace qel::develop {

/// A draw of that pool as often as it says, for somebody who has paid. What comes is the player's, and counts towards
/// the promises of the pool's counter. The answer tells what arrived, one entry a draw.
Value drawFrom(PlayerData& player, const std::string& poolId);

/// Pays, draws, and leaves the result for the screen that turns over the cards.
Answer callFrom(PlayerData& player, const std::string& poolId, bool savesCoupons = false);

/// In how many draws the pool's promised hero comes at the latest; 0 when it promises nobody by name.
int drawsUntilPromised(PlayerData& player, const std::string& poolId);

/// What lies in boxes for many draws that stand open, for a letter when their time ends.
Value leftIn(const std::vector<Recruit::Box>& boxes);

}  // namespace qel::develop
