#pragma once

#include <string>

#include "qel/base/View.h"

/// Four Hands for other features: push(kTeamBattleView). What the player's team is like, TeamBattle knows.
namespace qel {

/// Four rivals to choose from, or the team and who it waits for.
struct OpenTeamBattle {
  // To be joined on the way in, by whoever is in none.
  std::string teamId;
  // The key of what is said on the way in.
  std::string showTips;
  // The player chooses a gift for the team first.
  bool showBuff = false;
  FIELDS(teamId, showTips, showBuff)
};
inline constexpr View<OpenTeamBattle> kTeamBattleView{"teamBattleView"};
/// Its two pages.
inline constexpr InnerView<> kTeamBattleDifficultyView{"teamBattleDifficultyView"};
inline constexpr InnerView<> kTeamBattlePrepareView{"teamBattlePrepareView"};

/// What the player lends to the others: a hero, and a gift.
inline constexpr Popup<> kTeamBattleHeroView{"teamBattleHeroView"};
inline constexpr Popup<> kTeamBattleBuffView{"teamBattleBuffView"};
/// Who might come along.
inline constexpr Popup<> kTeamBattleInviteView{"teamBattleInviteView"};
/// Where the four heroes stand in the fight that begins here.
inline constexpr View<> kTeamBattleEmbattleView{"teamBattleEmbattleView"};
/// Four boxes, one for each.
inline constexpr Popup<> kTeamBattleDoneView{"teamBattleDoneView"};
/// The heroes beside whom the player has fought.
inline constexpr View<> kTeamBattleCollectView{"teamBattleCollectView"};

}  // namespace qel
