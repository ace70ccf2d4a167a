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
    template <class F>
    void fields(F& f) {
      f("desc", desc), f("met", met);
    }
  };
  bool won = false;
  std::string reason;
  std::string winner;  // a name, when others fought
  bool canRepeat = true;
  std::vector<Star> stars = {};  // what earns them, if there are any to earn
  std::string hint = {};         // what would help next time
  template <class F>
  void fields(F& f) {
    f("won", won), f("reason", reason), f("winner", winner), f("canRepeat", canRepeat);
    f("stars", stars), f("hint", hint);
  }
};
enum class BattleResultAnswer { Leave, Again, Watch };
inline constexpr View<BattleResultCard, BattleResultAnswer> kBattleResultView{"battleResultView"};

}  // namespace qel
