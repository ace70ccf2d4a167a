#pragma once

#include <set>
#include <string_view>
#include <vector>

namespace qel {

class BattleRecorder;

/// What the cards of each combo cost that a player danced in a fight, in their order.
std::vector<std::vector<int>> performedCombos(const BattleRecorder& records, std::string_view playerId);

/// The recipes that they completed.
std::set<int> completedRecipes(const BattleRecorder& records, std::string_view playerId);

}  // namespace qel
