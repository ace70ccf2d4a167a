#pragma once

#include <string>
#include <string_view>

namespace qel {

class BattleRecorder;

/// The hero of a player's whose skills cost the others most health; "" when none did.
std::string mostValuableHero(const BattleRecorder& records, std::string_view playerId);

}  // namespace qel
