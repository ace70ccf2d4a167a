#pragma once

#include <string>
#include <vector>

#include "common/Event.h"
#include "qel/base/View.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/stage/api.h"

/// The popups that all games of the Fairground share. Their mediators lie in this folder.
namespace qel {

/// What the photograph on the result card shows: a place, and before it either a hero or a picture for a won and one
/// for a lost play.
struct MiniGamePhoto {
  std::string place = "fairNight";
  std::string hero = {};
  std::string won = {}, lost = {};
  FIELDS(place, hero, won, lost)
};

/// A star on the result card, for games with stars: the condition for it, and whether the play has met that.
struct MiniGameStar {
  // A text key
  std::string desc;
  bool kept = false;
  FIELDS(desc, kept)
};

/// The result card of a play.
struct MiniGameCard {
  // A row of "ClubGame" or "Activity"
  std::string game;
  int score = 0;
  // The part of the score that the club's upgrades have added.
  int bonus = 0;
  // The player's best score, this play included.
  int highscore = 0;
  bool isHightScore = false;
  bool isWin = false;
  Amounts rewards;
  MiniGamePhoto photo;
  std::vector<MiniGameStar> stars;
  FIELDS(game, score, bonus, highscore, isHightScore, isWin, rewards, photo, stars)
};
/// Reads the rewards in the server's answer to a play: [{id, num}].
Amounts miniGameRewards(const Value& rewards);

/// How the result card was closed.
struct MiniGameAgain {
  // The player wants another play, so the start view need not come back.
  bool ignoreRefresh = false;
  // The card has closed because another one follows.
  bool replaced = false;
};
inline constexpr Popup<MiniGameCard, MiniGameAgain> kMiniGameResultView{"MiniGameResultView"};

/// The pause popup. It shows what was won so far and asks whether to leave. Closing it in any other way goes on with
/// the play.
struct MiniGamePause {
  // Text keys
  std::string title = "MiniPlaneText28", caption = "MiniGame_Leave_Ask";
  Amounts reward;
  FIELDS(title, caption, reward)
};
/// How the pause popup was closed.
struct MiniGameLeave {
  // The player wants to end the play.
  bool leaves = false;
};
inline constexpr Popup<MiniGamePause, MiniGameLeave> kMiniGameQuitConfirmView{"MiniGameQuitConfirmView"};

/// Celebrates that a game was won completely, and closes by itself.
inline constexpr Popup<> kMiniGamePassGameView{"MiniGamePassGameView"};

/// A game at a point of the campaign: what its stars ask for, and what they bring.
inline constexpr Popup<OpenPoint> kStageMiniGameDetailView{"StageMiniGameDetailView"};

/// The game that a popup is about.
struct MiniGameId {
  // A row of "ClubGame" or "Activity"
  std::string game;
  FIELDS(game)
};
/// The goals of a game with their rewards, for good plays and for the sum of all plays.
inline constexpr Popup<MiniGameId> kMiniGameRewardListView{"MiniGameRewardListView"};

/// What a game has paid today, and below it the most that it pays.
struct MiniGameRewardTip {
  Amounts reward, rewardLimit;
  FIELDS(reward, rewardLimit)
};
inline constexpr Popup<MiniGameRewardTip> kMiniGameRewardTipView{"MiniGameRewardTipView"};

/// Sells one more play of a game.
inline constexpr Popup<MiniGameId> kClubGameBuyTimesView{"ClubGameBuyTimesView"};

/// How a popup with the rules of a game was closed. `begins` is true when the player wants to play now.
struct MiniGameRulesRead {
  bool begins = false;
};
/// The rules of a game.
inline constexpr Popup<MiniGameId, MiniGameRulesRead> kMiniGameRuleView{"MiniGameRuleView"};
inline constexpr Popup<MiniGameId, MiniGameRulesRead> kDartsRuleView{"DartsRuleView"};

/// What the player answers to the question before he buys a play that can win no prize today.
struct MiniGameLimitAnswer {
  // He buys the play nevertheless.
  bool goesOn = false;
};
/// Asks before the player buys a play that can win no prize today.
inline constexpr Popup<None, MiniGameLimitAnswer> kMiniGameRewardLimitConfirmView{"MiniGameRewardLimitConfirmView"};

}  // namespace qel
