#pragma once

#include <string>

#include "common/Event.h"
#include "common/Value.h"

namespace qel {

// Events that concern the whole client. Features declare their own in their api.h.

/// The player's data has changed, and all models know it. Carries the server's changes; empty when only time passed.
inline constexpr Event<Value> EVT_PLAYER_SYNCHRONIZED{"EVT_PLAYER_SYNCHRONIZED"};
/// Something has changed that a red point may show, so all red points on the screen are checked again.
inline constexpr Event<> EVT_REDPOINT_REFRESH{"EVT_REDPOINT_REFRESH"};
/// The little things to find on the home screen may have changed (eventpoints).
inline constexpr Event<> EVT_EVEVTPOINTS_REFRESH{"EVT_EVEVTPOINTS_REFRESH"};
/// An activity that multiplies rewards may have begun or ended.
inline constexpr Event<> EVT_RESOURCEDOUBLE_REFRESH{"EVT_RESOURCEDOUBLE_REFRESH"};

/// A full view stands on the screen, newly opened or uncovered again. Widgets that belong to several views listen to
/// this event and add themselves to client.scene().topView().
struct ViewShown {
  std::string view;
  // The view was covered by another one, and is uncovered now.
  bool again = false;
};
inline constexpr Event<ViewShown> EVT_VIEW_SHOWN{"EVT_VIEW_SHOWN"};

/// The server doubts a battle's result.
struct BattleVerifyFailed {
  int errorCode = 0;
  std::string desc;
};
inline constexpr Event<BattleVerifyFailed> EVT_BATTLE_VERIFY_FAILED{"EVT_BATTLE_VERIFY_FAILED"};

/// An exception has ended the scene, and another one is about to replace it. Code that waits for the scene, or for a
/// story on it, has to stop waiting.
inline constexpr Event<> EVT_SCENE_FAILED{"EVT_SCENE_FAILED"};

/// The connection is back after it was lost.
inline constexpr Event<> EVT_RECONNECTION_SUCC{"EVT_RECONNECTION_SUCC"};
/// The program's window has lost the player's attention, or has it again.
inline constexpr Event<> EVT_RESIGN_ACTIVE{"EVT_RESIGN_ACTIVE"};
inline constexpr Event<> EVT_BECOME_ACTIVE{"EVT_BECOME_ACTIVE"};

}  // namespace qel
