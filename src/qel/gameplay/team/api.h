#pragma once

#include <functional>
#include <string>

#include "qel/base/View.h"

namespace qel {

/// The tabs of the team screen. Links name them by number.
enum class TeamEmbattleMainViewType { kMainStage = 1, kEliteStage = 2, kArena = 3, kClubBoss = 4, kArenaGroup = 5 };

/// The player's saved teams, one tab each; those of locked modes are left out.
///
///   push(kTeamEmbattleMainView, {.tabType = 2});
///
/// Changes are saved when the player leaves. With `battleCallback` the screen has a button that saves the team and
/// begins a fight.
struct TeamEmbattle {
  // 0 means the first team that another hero could join, of those for main stages, elite stages and the arena.
  int tabType = 0;
  bool onlyShowMainStage = false;
  std::function<void()> battleCallback;
  /// When set, only the team of this type is shown. For modes without a tab of their own.
  std::string teamType, environment;
  /// Whether the screen closes once the team is saved, for players who were sent here from another screen.
  bool leavesWhenSaved = false;
  FIELDS(tabType, onlyShowMainStage, teamType, environment, leavesWhenSaved)
};
inline constexpr View<TeamEmbattle> kTeamEmbattleMainView{"TeamEmbattleMainView"};

/// The editor of one team: a page for screens that offer several.
struct EditTeam {
  std::string teamType;
  // The GameEnvType for which the team's combat is shown.
  std::string environment;
  // Begins a fight once the team is saved; without it the button only saves.
  std::function<void()> battleCallback;
  // The wave to edit, from 1. No hero can stand in two waves.
  int wave = 1;
  // Runs after the team was saved; without it the editor just stays open.
  std::function<void()> saved = {};
};
inline constexpr InnerView<EditTeam> kSpStageTeamView{"SpStageTeamView"};

}  // namespace qel
