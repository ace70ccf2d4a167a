#pragma once

namespace qel {

class PlayerData;

/// The stamina of a battle in the campaign between its start and its result. `battle` names the secret that keeps it,
/// as {pointId, refunded, ...}.

/// Left or lost: part of the stamina comes back.
void giveUpBattle(PlayerData& player, const char* battle);

/// Whoever comes back without a result has lost nothing: the fight is paid back. A result that still comes pays again.
void refundBattle(PlayerData& player, const char* battle);
/// 0, or why the player can't.
int payRefundedBattle(PlayerData& player, const char* battle);

}  // namespace qel
