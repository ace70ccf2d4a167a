#pragma once

#include "common/Event.h"
#include "common/Value.h"
#include "protocol/myth.h"

namespace qel {

// Events of the Moth Map for its screens. Their values are the server's answers; d.cells lists the changed cells.

// A new run has begun.
inline constexpr Event<> EVT_MYTH_NEWGAME_SUCC{"EVT_MYTH_NEWGAME_SUCC"};
// The open run was entered.
inline constexpr Event<> EVT_MYTH_FIRST_ENTER_SUCC{"EVT_MYTH_FIRST_ENTER_SUCC"};
inline constexpr Event<Value> EVT_MYTH_SYNC_ACTIONS_SUCC{"EVT_MYTH_SYNC_ACTIONS_SUCC"};
inline constexpr Event<Value> EVT_MYTH_CHANGETEAM_SUCC{"EVT_MYTH_CHANGETEAM_SUCC"};
inline constexpr Event<Value> EVT_MYTH_REVIVE_SUCC{"EVT_MYTH_REVIVE_SUCC"};
// Something has changed that lasts for all runs.
inline constexpr Event<> EVT_MYTH_DATA_DIFF{"EVT_MYTH_DATA_DIFF"};
// The server has sent the whole open run once more.
inline constexpr Event<> EVT_MYTH_REFRESH_MAIN_VIEW{"EVT_MYTH_REFRESH_MAIN_VIEW"};
// The run has ended on another device.
inline constexpr Event<> EVT_CLOSE_MYTH_GAME{"EVT_CLOSE_MYTH_GAME"};
inline constexpr Event<protocol::myth::RunResult> EVT_MYTH_QUIT_GAME_SUCC{"EVT_MYTH_QUIT_GAME_SUCC"};
// All fighters are defeated.
inline constexpr Event<> EVT_MYTH_SHOW_LOSE_VIEW{"EVT_MYTH_SHOW_LOSE_VIEW"};
/// Shows what the player has just got: {perksAdd: an amount of Moth Dust}, or a list of rewards of which only the first
/// is shown.
inline constexpr Event<Value> EVT_MYTH_ADD_REWARD{"EVT_MYTH_ADD_REWARD"};
// No enemy is left on the floor, which has brought {perksAdd: an amount of Moth Dust}.
inline constexpr Event<Value> EVT_MYTH_PERFECT_FINISH{"EVT_MYTH_PERFECT_FINISH"};
// Shows a speech bubble on the map: {pos: its cell, text}.
inline constexpr Event<Value> EVT_MYTH_SHOW_BUBBLE_TIP{"EVT_MYTH_SHOW_BUBBLE_TIP"};
inline constexpr Event<> EVT_MYTH_GO_NEXT_FLOOR_START{"EVT_MYTH_GO_NEXT_FLOOR_START"};
inline constexpr Event<> EVT_MYTH_GO_NEXT_FLOOR_END{"EVT_MYTH_GO_NEXT_FLOOR_END"};

inline constexpr Event<protocol::myth::LearntPerk> EVT_MYTH_LEARNSKILL_SUCC{"EVT_MYTH_LEARNSKILL_SUCC"};
inline constexpr Event<> EVT_MYTH_BUY_PERKS_SUCCESS{"EVT_MYTH_BUY_PERKS_SUCCESS"};
// Moth Dust was found.
inline constexpr Event<> EVT_MYTH_GET_GROW_SUSS{"EVT_MYTH_GET_GROW_SUSS"};

/// {response: {id, currentValue, targetValue}}: an achievement is complete.
inline constexpr Event<Value> EVT_MYTH_DP_COMPLETE{"EVT_MYTH_DP_COMPLETE"};
// A reward for achievements was claimed.
inline constexpr Event<> EVT_MYTH_REFRESH_DP_VIEW{"EVT_MYTH_REFRESH_DP_VIEW"};
// Opens a tab of the screen with the achievements, from 1.
inline constexpr Event<int> EVT_MYTH_ACHIEVE_CHANGE_TAB{"EVT_MYTH_ACHIEVE_CHANGE_TAB"};

/// A popup has finished its opening animation, so its content may appear.
inline constexpr Event<> EVT_MYTH_POP_ANIM_END{"EVT_MYTH_POP_ANIM_END"};
/// The player has tapped the button in kMythChooseHeroInfoView, for example to invite the hero.
inline constexpr Event<> EVT_MYTH_CHOOSE_HERO_INDEX{"EVT_MYTH_CHOOSE_HERO_INDEX"};
/// The server proposes a team.
inline constexpr Event<Value> EVT_MYTH_AUTO_TEAM_UP{"EVT_MYTH_AUTO_TEAM_UP"};

// Nothing sends the events below yet. They are declared so that nobody uses their names for something else.
inline constexpr Event<> EVT_MYTH_ADD_DP_REWARD{"EVT_MYTH_ADD_DP_REWARD"};
inline constexpr Event<> EVT_MYTH_RESET_GAME{"EVT_MYTH_RESET_GAME"};
inline constexpr Event<> EVT_MYTH_DIFFCULT_CLOSE{"EVT_MYTH_DIFFCULT_CLOSE"};
inline constexpr Event<> EVT_MYTH_USE_ITEM_SUSS{"EVT_MYTH_USE_ITEM_SUSS"};
inline constexpr Event<> EVT_MYTH_SWEEP_CHOOSE_SUCC{"EVT_MYTH_SWEEP_CHOOSE_SUCC"};
inline constexpr Event<> EVT_MYTH_SHOW_SWEEP_VIEW{"EVT_MYTH_SHOW_SWEEP_VIEW"};
inline constexpr Event<> EVT_MYTH_GET_SHARE_LIST_SUCC{"EVT_MYTH_GET_SHARE_LIST_SUCC"};

}  // namespace qel
