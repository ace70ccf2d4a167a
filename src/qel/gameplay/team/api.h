#pragma once

#include <functional>

#include "qel/base/View.h"

namespace qel {

/// The tabs of the formation. Links name them by number.
enum class TeamEmbattleMainViewType { kMainStage = 1, kEliteStage = 2 };

/// The player's saved teams, one tab each; those of modes that are still closed are left out.
///
///   push(kTeamEmbattleMainView, {.tabType = 2});
///
/// Whatever was changed is saved on leaving. Before a fight, `battleCallback` gives the screen a button that saves and
/// begins it.
struct TeamEmbattle {
  int tabType = 0;  // 0: the first team that somebody could still join
  bool onlyShowMainStage = false;
  std::function<void()> battleCallback;
  template <class F>
  void fields(F& f) {
    f("tabType", tabType), f("onlyShowMainStage", onlyShowMainStage);
  }
};
inline constexpr View<TeamEmbattle> kTeamEmbattleMainView{"TeamEmbattleMainView"};

}  // namespace qel
