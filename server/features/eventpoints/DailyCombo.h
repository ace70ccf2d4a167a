#pragma once

#include "server/core/Server.h"

namespace qel {

class BattleRecorder;

/// The combo of the day, which brings a prize in the fights of all modes that call these:
///
///   answer.set("comboArt", beginDailyCombo(player));                // as a fight begins
///   endDailyCombo(player, verified->records());                     // when the server has fought it again
///
/// Clients ask for the prize by kTriggerComboReward, once a day. If they don't, it goes by letter.
Value beginDailyCombo(PlayerData& player);
void endDailyCombo(PlayerData& player, const BattleRecorder& records);

/// Handles the request for the prize, and begins each new day.
void serveDailyCombo(Server& server);

}  // namespace qel
