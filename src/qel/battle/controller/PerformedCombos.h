#pragma once

#include <set>
#include <string_view>
#include <vector>

namespace qel {

class BattleRecorder;

/// For each combo that the player has played in a fight, the energy points that its cards have cost, in their order.
std::vector<std::vector<int>> performedCombos(const BattleRecorder& records, std::string_view playerId);

/// The numbers of the combo recipes that the player has completed in a fight.
std::set<int> completedRecipes(const BattleRecorder& records, std::string_view playerId);

}  // namespace qel
