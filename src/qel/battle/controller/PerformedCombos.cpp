/*
 * Reads a player's own timeline back into combo costs and completed recipes; a player without a
 * timeline gives an empty result.
 */
#include "qel/battle/controller/PerformedCombos.h"

#include "qel/battle/core/BattleRecorder.h"
#include "qel/battle/core/BattleRecords.h"

namespace qel {

std::vector<std::vector<int>> performedCombos(const BattleRecorder& records, std::string_view playerId) {
  std::vector<std::vector<int>> combos;
  const Timeline* line = records.find(playerId);
  if (!line) return combos;
  for (const RecordedEvent& event : line->events) {
    if (event.as<record::BeginCombo>()) combos.emplace_back();
    const auto* card = event.as<record::Combo>();
    // Cards that cost nothing are left out, so costs 2, 0, 3 give {2, 3}, and a combo of only such
    // cards stays as an empty list.
    if (card && card->points > 0 && !combos.empty()) combos.back().push_back(card->points);
  }
  return combos;
}

std::set<int> completedRecipes(const BattleRecorder& records, std::string_view playerId) {
  std::set<int> recipes;
  if (const Timeline* line = records.find(playerId))
    for (const RecordedEvent& event : line->events)
      if (const auto* card = event.as<record::Combo>(); card && card->recipe > 0) recipes.insert(card->recipe);
  return recipes;
}

}  // namespace qel
