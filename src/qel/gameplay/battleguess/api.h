#pragma once

#include "qel/gameplay/activity/api.h"

/// The battle guessing, an activity in which players bet on other players' fights.
namespace qel {

/// The main screen: today's fights, each on a scale. The player with more support hangs lower.
inline constexpr View<OpenActivity> kBattleGuessMainView{"BattleGuessMainView"};

/// Sent when a new day has brought new fights. All screens with the old ones close.
inline constexpr Event<> EVT_BATTLE_GUESS_RESET{"EVT_BATTLE_GUESS_RESET"};

}  // namespace qel
