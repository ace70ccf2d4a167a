#pragma once

#include "server/core/Server.h"

namespace qel {

class BattleRecorder;

/// The chain of the day, for every mode whose fights can hold it:
///
///   answer.set("comboArt", beginDailyCombo(player));                // as a fight begins
///   endDailyCombo(player, verified->records());                     // when the server has fought it again
///
/// The prize is asked for by kTriggerComboReward, and there once a day. Who didn't come to ask gets it by letter.
Value beginDailyCombo(PlayerData& player);
void endDailyCombo(PlayerData& player, const BattleRecorder& records);

/// The request for the prize, and its new day.
void serveDailyCombo(Server& server);

}  // namespace qel
