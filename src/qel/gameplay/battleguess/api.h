#pragma once

#include "qel/gameplay/activity/api.h"

/// Guessing who wins other people's fights: an activity.
namespace qel {

/// Tonight's fights, each on a scale: the heavier side is whom the town believes.
inline constexpr View<OpenActivity> kBattleGuessMainView{"BattleGuessMainView"};

/// There are new fights: every screen of the old ones closes.
inline constexpr Event<> EVT_BATTLE_GUESS_RESET{"EVT_BATTLE_GUESS_RESET"};

}  // namespace qel
