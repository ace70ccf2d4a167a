#pragma once

#include <functional>
#include <string>

#include "qel/base/View.h"

namespace qel {

/// The tabs of the formation. Links name them by number.
enum class TeamEmbattleMainViewType { kMainStage = 1, kEliteStage = 2, kArena = 3, kClubBoss = 4, kArenaGroup = 5 };

/// The player's saved teams, one tab each; those of modes that are still closed are left out.
///
///   push(kTeamEmbattleMainView, {.tabType = 2});
///
/// Whatever was changed is saved on leaving. Before a fight, `battleCallback` gives the screen a button that saves and
/// begins it.
struct TeamEmbattle {
  // 0: the first team that somebody could still join, of those for the Play, the Gala and the Arena.
  int tabType = 0;
  bool onlyShowMainStage = false;
  std::function<void()> battleCallback;
  /// Only this team, of a mode that has no tab here.
  std::string teamType, environment;
  /// Saving leads back to where somebody was sent here from.
  bool leavesWhenSaved = false;
  FIELDS(tabType, onlyShowMainStage, teamType, environment, leavesWhenSaved)
};
inline constexpr View<TeamEmbattle> kTeamEmbattleMainView{"TeamEmbattleMainView"};

/// The editor of one team, a page for screens that offer several: which is edited, and what a press on its main button
/// does besides saving.
struct EditTeam {
  std::string teamType;
  // a GameEnvType, for the combat that is shown.
  std::string environment;
  std::function<void()> battleCallback;
  // Of kinds that take several teams, which share the company.
  int wave = 1;
  // Instead of staying, once it is saved.
  std::function<void()> saved = {};
};
inline constexpr InnerView<EditTeam> kSpStageTeamView{"SpStageTeamView"};

}  // namespace qel
