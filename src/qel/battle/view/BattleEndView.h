#pragma once

#include <string>
#include <vector>

#include "qel/base/View.h"

namespace qel {

/// The battle holds its breath, and reminds of what earns stars.
struct BattlePause {
  std::vector<std::string> stars;
};
enum class BattlePauseAnswer { Continue, Leave };
inline constexpr View<BattlePause, BattlePauseAnswer> kBattlePauseView{"battlePauseView"};

/// Who won, for battles that have no result of their own.
struct BattleResultCard {
  struct Star {
    std::string desc;
    bool met = false;
    FIELDS(desc, met)
  };
  bool won = false;
  std::string reason;
  std::string winner;  // a name, when others fought
  bool canRepeat = true;
  std::vector<Star> stars = {};  // what earns them, if there are any to earn
  std::string hint = {};         // what would help next time
  FIELDS(won, reason, winner, canRepeat, stars, hint)
};
enum class BattleResultAnswer { Leave, Again, Watch };
inline constexpr View<BattleResultCard, BattleResultAnswer> kBattleResultView{"battleResultView"};

}  // namespace qel
