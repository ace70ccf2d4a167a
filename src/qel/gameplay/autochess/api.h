#pragma once

#include "qel/base/View.h"

namespace qel {

/// The pages of Cork Chess, in the order of their buttons.
enum class AutoChessTab { kChallenge = 1, kCompose = 2 };

struct ShowAutoChess {
  int tabType = 1;
  FIELDS(tabType)
};
inline constexpr View<ShowAutoChess> kAutoChessMainView{"AutoChessMainView"};

}  // namespace qel
