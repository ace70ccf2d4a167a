#pragma once

#include <set>
#include <string_view>
#include <vector>

namespace qel {

class BattleRecorder;

/// The costs of the cards in each combo that the player has played in a fight, in their order.
std::vector<std::vector<int>> performedCombos(const BattleRecorder& records, std::string_view playerId);

/// The recipes that the player's combos have completed.
std::set<int> completedRecipes(const BattleRecorder& records, std::string_view playerId);

}  // namespace qel
