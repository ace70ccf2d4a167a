#pragma once

namespace qel {

class BattleRecorder;
class PlayerData;

/// Keeps which combos a player has danced, so that each is told as new once. `records` are those of the fight as the
/// server has seen it.
void learnCombos(PlayerData& player, const BattleRecorder& records);

}  // namespace qel
