#pragma once

#include <string>

#include "qel/base/View.h"

/// Four Hands for other features: push(kTeamBattleView). TeamBattle has the state of the player's team.
namespace qel {

/// Opens the page with the rivals, or the page of the player's team if he is in one.
struct OpenTeamBattle {
  // The team to join when the screen opens, if the player is in none.
  std::string teamId;
  // The key of a tip that shows when the screen opens.
  std::string showTips;
  // Lets the player choose his buff for the team first.
  bool showBuff = false;
  FIELDS(teamId, showTips, showBuff)
};
inline constexpr View<OpenTeamBattle> kTeamBattleView{"teamBattleView"};
/// The two pages of the screen: the rivals, and the player's team.
inline constexpr InnerView<> kTeamBattleDifficultyView{"teamBattleDifficultyView"};
inline constexpr InnerView<> kTeamBattlePrepareView{"teamBattlePrepareView"};

/// The popups to choose the hero and the buff that the player brings to the team.
inline constexpr Popup<> kTeamBattleHeroView{"teamBattleHeroView"};
inline constexpr Popup<> kTeamBattleBuffView{"teamBattleBuffView"};
/// The popup to invite players.
inline constexpr Popup<> kTeamBattleInviteView{"teamBattleInviteView"};
/// The screen to place the four heroes and to begin the fight.
inline constexpr View<> kTeamBattleEmbattleView{"teamBattleEmbattleView"};
/// The popup with four reward boxes, one for each member of the team.
inline constexpr Popup<> kTeamBattleDoneView{"teamBattleDoneView"};
/// The heroes beside whom the player has fought.
inline constexpr View<> kTeamBattleCollectView{"teamBattleCollectView"};

}  // namespace qel
