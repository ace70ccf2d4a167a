#pragma once

#include <string>
#include <string_view>

namespace qel {

class BattleRecorder;

/// The id of the player's hero whose skills did the most damage; empty if none did any.
std::string mostValuableHero(const BattleRecorder& records, std::string_view playerId);

}  // namespace qel
