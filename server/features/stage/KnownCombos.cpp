/*
 * Marks the effect of each recipe that the player's role completed in the fight as known, and
 * writes only where the mark isn't there yet.
 */
#include "server/features/stage/KnownCombos.h"

#include "qel/battle/controller/ComboScheduler.h"
#include "qel/battle/controller/PerformedCombos.h"
#include "qel/gameplay/develop/model/Player.h"
#include "server/core/PlayerRecord.h"

namespace qel {

void learnCombos(PlayerData& player, const BattleRecorder& records) {
  for (const int recipe : completedRecipes(records, player.roleId())) {
    const std::string path = "player.combo." + comboEffectId(recipe);
    if (player.at(path).integer() != Player::kComboKnown) player.set(path, Player::kComboKnown);
  }
}

}  // namespace qel
