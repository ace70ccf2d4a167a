#pragma once

#include "server/core/Server.h"

namespace qel {

class BattleRecorder;

/// The combo of the day, which brings a reward in the fights of all modes that call these functions:
///
///   answer.set("comboArt", beginDailyCombo(player));                // as a fight begins
///   endDailyCombo(player, verified->records());                     // when the server has verified the fight
///
/// Clients request the reward with kTriggerComboReward, once a day. The server mails a reward that was earned and not
/// requested.
Value beginDailyCombo(PlayerData& player);
void endDailyCombo(PlayerData& player, const BattleRecorder& records);

/// Registers the request for the reward, and allows another reward on each new day.
void serveDailyCombo(Server& server);

}  // namespace qel
