#pragma once

#include "common/Event.h"
#include "common/Value.h"
#include "protocol/myth.h"

namespace qel {

// What happens on the Moth Map, for its screens. Answers are the data of the server: their d.cells names changed
// patches.

// Another run was set up.
inline constexpr Event<> EVT_MYTH_NEWGAME_SUCC{"EVT_MYTH_NEWGAME_SUCC"};
// The open run was entered.
inline constexpr Event<> EVT_MYTH_FIRST_ENTER_SUCC{"EVT_MYTH_FIRST_ENTER_SUCC"};
inline constexpr Event<Value> EVT_MYTH_SYNC_ACTIONS_SUCC{"EVT_MYTH_SYNC_ACTIONS_SUCC"};
inline constexpr Event<Value> EVT_MYTH_CHANGETEAM_SUCC{"EVT_MYTH_CHANGETEAM_SUCC"};
inline constexpr Event<Value> EVT_MYTH_REVIVE_SUCC{"EVT_MYTH_REVIVE_SUCC"};
// What the player has there for good.
inline constexpr Event<> EVT_MYTH_DATA_DIFF{"EVT_MYTH_DATA_DIFF"};
// The open run came anew.
inline constexpr Event<> EVT_MYTH_REFRESH_MAIN_VIEW{"EVT_MYTH_REFRESH_MAIN_VIEW"};
// The run is over.
inline constexpr Event<> EVT_CLOSE_MYTH_GAME{"EVT_CLOSE_MYTH_GAME"};
inline constexpr Event<protocol::myth::Home> EVT_MYTH_QUIT_GAME_SUCC{"EVT_MYTH_QUIT_GAME_SUCC"};
// Nobody stands any more.
inline constexpr Event<> EVT_MYTH_SHOW_LOSE_VIEW{"EVT_MYTH_SHOW_LOSE_VIEW"};
/// {perksAdd}, or a list of rewards of which the first is told.
inline constexpr Event<Value> EVT_MYTH_ADD_REWARD{"EVT_MYTH_ADD_REWARD"};
// {perksAdd}: nobody was left.
inline constexpr Event<Value> EVT_MYTH_PERFECT_FINISH{"EVT_MYTH_PERFECT_FINISH"};
// {pos, text}
inline constexpr Event<Value> EVT_MYTH_SHOW_BUBBLE_TIP{"EVT_MYTH_SHOW_BUBBLE_TIP"};
inline constexpr Event<> EVT_MYTH_GO_NEXT_FLOOR_START{"EVT_MYTH_GO_NEXT_FLOOR_START"};
inline constexpr Event<> EVT_MYTH_GO_NEXT_FLOOR_END{"EVT_MYTH_GO_NEXT_FLOOR_END"};

inline constexpr Event<protocol::myth::Learnt> EVT_MYTH_LEARNSKILL_SUCC{"EVT_MYTH_LEARNSKILL_SUCC"};
inline constexpr Event<> EVT_MYTH_BUY_PERKS_SUCCESS{"EVT_MYTH_BUY_PERKS_SUCCESS"};
// Moth Dust was found.
inline constexpr Event<> EVT_MYTH_GET_GROW_SUSS{"EVT_MYTH_GET_GROW_SUSS"};

/// {response: {id, currentValue, targetValue}}: a find is complete.
inline constexpr Event<Value> EVT_MYTH_DP_COMPLETE{"EVT_MYTH_DP_COMPLETE"};
inline constexpr Event<> EVT_MYTH_REFRESH_DP_VIEW{"EVT_MYTH_REFRESH_DP_VIEW"};
inline constexpr Event<int> EVT_MYTH_ACHIEVE_CHANGE_TAB{"EVT_MYTH_ACHIEVE_CHANGE_TAB"};

/// The sheet of a popup hangs: what lies on it may come.
inline constexpr Event<> EVT_MYTH_POP_ANIM_END{"EVT_MYTH_POP_ANIM_END"};
/// The hero in the closer look was invited.
inline constexpr Event<> EVT_MYTH_CHOOSE_HERO_INDEX{"EVT_MYTH_CHOOSE_HERO_INDEX"};
/// A team that was proposed.
inline constexpr Event<Value> EVT_MYTH_AUTO_TEAM_UP{"EVT_MYTH_AUTO_TEAM_UP"};

// Nothing sends these yet. Their names belong to the map, so that nobody uses one for something else.
inline constexpr Event<> EVT_MYTH_ADD_DP_REWARD{"EVT_MYTH_ADD_DP_REWARD"};
inline constexpr Event<> EVT_MYTH_RESET_GAME{"EVT_MYTH_RESET_GAME"};
inline constexpr Event<> EVT_MYTH_DIFFCULT_CLOSE{"EVT_MYTH_DIFFCULT_CLOSE"};
inline constexpr Event<> EVT_MYTH_USE_ITEM_SUSS{"EVT_MYTH_USE_ITEM_SUSS"};
inline constexpr Event<> EVT_MYTH_SWEEP_CHOOSE_SUCC{"EVT_MYTH_SWEEP_CHOOSE_SUCC"};
inline constexpr Event<> EVT_MYTH_SHOW_SWEEP_VIEW{"EVT_MYTH_SHOW_SWEEP_VIEW"};
inline constexpr Event<> EVT_MYTH_GET_SHARE_LIST_SUCC{"EVT_MYTH_GET_SHARE_LIST_SUCC"};

}  // namespace qel
