#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "qel/base/View.h"

namespace qel {

/// What the pause popup shows: what earns stars, the recipes found in this battle, and what it costs to leave.
struct BattlePause {
  std::vector<std::string> stars, recipes;
  std::string leavingCosts;
  // The key of the text that tells what touches do in this fight, or what leaving does; empty for none.
  std::string_view help = "Battle_PauseHelp";
};
enum class BattlePauseAnswer { Continue, Leave };
inline constexpr Popup<BattlePause, BattlePauseAnswer> kBattlePauseView{"battlePauseView"};

/// What the result popup shows, for battles that have no result of their own.
struct BattleResultCard {
  struct Star {
    std::string desc;
    bool met = false;
    FIELDS(desc, met)
  };
  bool won = false;
  std::string reason;
  // The winner's name if the player has only watched others; else empty.
  std::string winner;
  bool canRepeat = true;
  // Leaving leads to the home screen. If false, it leads back to where the player came from.
  bool leadsHome = true;
  // What earns stars, and whether that was done. Empty if the battle has none.
  std::vector<Star> stars = {};
  // A further line, such as a prize that waits elsewhere.
  std::string hint = {};
  FIELDS(won, reason, winner, canRepeat, leadsHome, stars, hint)
};
enum class BattleResultAnswer { Leave, Again, Watch };
inline constexpr Popup<BattleResultCard, BattleResultAnswer> kBattleResultView{"battleResultView"};

}  // namespace qel
