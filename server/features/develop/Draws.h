#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/develop/model/recruit/Recruit.h"
#include "server/core/Server.h"

/// Draws from pools: for recruiting, and for activities with pools of their own.
namespace qel::develop {

/// Draws from a pool as often as the pool says, without payment, and gives the player what comes. The draws count
/// towards the guarantees of the pool's counter. Returns what arrived, one entry a draw.
Value drawFrom(PlayerData& player, const std::string& poolId);

/// Pays, draws, and stores the result for the screen that turns over the cards. `savesCoupons`: see Recruit::price().
Answer payAndDraw(PlayerData& player, const std::string& poolId, bool savesCoupons = false);

/// The rewards of open boxes that the player has not taken. They go out by mail when the time of the boxes ends.
Value untakenRewards(const std::vector<Recruit::Box>& boxes);

}  // namespace qel::develop
