#pragma once

#include <string>
#include <vector>

#include "qel/base/View.h"

namespace qel {

/// The battle holds its breath, and reminds of what earns stars, of the recipes that were found in it, and of what it
/// costs to leave.
struct BattlePause {
  std::vector<std::string> stars, recipes;
  std::string leavingCosts;
};
enum class BattlePauseAnswer { Continue, Leave };
inline constexpr Popup<BattlePause, BattlePauseAnswer> kBattlePauseView{"battlePauseView"};

/// Who won, for battles that have no result of their own.
struct BattleResultCard {
  struct Star {
    std::string desc;
    bool met = false;
    FIELDS(desc, met)
  };
  bool won = false;
  std::string reason;
  // A name, when others fought.
  std::string winner;
  bool canRepeat = true;
  // Or back to where the player came from.
  bool leadsHome = true;
  // What earns them, if there are any to earn.
  std::vector<Star> stars = {};
  // What would help next time.
  std::string hint = {};
  FIELDS(won, reason, winner, canRepeat, leadsHome, stars, hint)
};
enum class BattleResultAnswer { Leave, Again, Watch };
inline constexpr Popup<BattleResultCard, BattleResultAnswer> kBattleResultView{"battleResultView"};

}  // namespace qel
