#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

enum class BattlePauseAnswer { Continue, Leave };
/// The battle holds its breath.
inline constexpr View<None, BattlePauseAnswer> kBattlePauseView{"battlePauseView"};

/// Who won, for battles that no feature waits for.
struct BattleResultCard {
  bool won = false;
  std::string reason;
  bool canRepeat = true;
  template <class F>
  void fields(F& f) {
    f("won", won), f("reason", reason), f("canRepeat", canRepeat);
  }
};
enum class BattleResultAnswer { Leave, Again, Watch };
inline constexpr View<BattleResultCard, BattleResultAnswer> kBattleResultView{"battleResultView"};

}  // namespace qel
