#pragma once

#include <string>
#include <vector>

#include "common/Event.h"
#include "qel/base/View.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/stage/api.h"

/// The cards that all games share. Their mediators lie beside this.
namespace qel {

/// What stands behind the player on the photograph: a scenery, and a hero or two pictures for joy and grief.
struct MiniGamePhoto {
  std::string place = "fairNight";
  std::string hero = {};
  std::string won = {}, lost = {};
  FIELDS(place, hero, won, lost)
};

/// A star that some games give besides: what it was for, and whether it was kept.
struct MiniGameStar {
  // A text key
  std::string desc;
  bool kept = false;
  FIELDS(desc, kept)
};

/// How a play ended.
struct MiniGameCard {
  // A row of "ClubGame" or "Activity"
  std::string game;
  int score = 0;
  // Of the score, by the club
  int bonus = 0;
  // Of all plays
  int highscore = 0;
  bool isHightScore = false;
  bool isWin = false;
  Amounts rewards;
  MiniGamePhoto photo;
  std::vector<MiniGameStar> stars;
  FIELDS(game, score, bonus, highscore, isHightScore, isWin, rewards, photo, stars)
};
/// [{id, num}], as the server tells what a play has brought.
Amounts miniGameRewards(const Value& rewards);

struct MiniGameAgain {
  // The player wants another play, so the start view need not come back.
  bool ignoreRefresh = false;
  // Another card follows
  bool replaced = false;
};
inline constexpr Popup<MiniGameCard, MiniGameAgain> kMiniGameResultView{"MiniGameResultView"};

/// A play stands still: what was won so far, and whether to go on. Any other way to close it goes on.
struct MiniGameInterval {
  // Text keys
  std::string title = "MiniPlaneText28", caption = "MiniGame_Leave_Ask";
  Amounts reward;
  FIELDS(title, caption, reward)
};
struct MiniGameLeave {
  bool leaves = false;
};
inline constexpr Popup<MiniGameInterval, MiniGameLeave> kMiniGameQuitConfirmView{"MiniGameQuitConfirmView"};

/// Everything is won: paper rains, then it closes by itself.
inline constexpr Popup<> kMiniGamePassGameView{"MiniGamePassGameView"};

/// A game on the way of the campaign: what its stars ask for, and what they bring.
inline constexpr Popup<OpenPoint> kStageMiniGameDetailView{"StageMiniGameDetailView"};

struct AboutMiniGame {
  // A row of "ClubGame" or "Activity"
  std::string game;
  FIELDS(game)
};
/// What a game that visits pays for its best play, and for all together.
inline constexpr Popup<AboutMiniGame> kMiniGameRewardListView{"MiniGameRewardListView"};

/// What a game has paid today, above what it pays at most.
struct MiniGameRewardTip {
  Amounts reward, rewardLimit;
  FIELDS(reward, rewardLimit)
};
inline constexpr Popup<MiniGameRewardTip> kMiniGameRewardTipView{"MiniGameRewardTipView"};

/// One more play for its price.
inline constexpr Popup<AboutMiniGame> kClubGameBuyTimesView{"ClubGameBuyTimesView"};

/// Three lines on how it is played. `begins` is true when the player wants to play now.
struct MiniGameRulesRead {
  bool begins = false;
};
inline constexpr Popup<AboutMiniGame, MiniGameRulesRead> kMiniGameRuleView{"MiniGameRuleView"};
inline constexpr Popup<AboutMiniGame, MiniGameRulesRead> kDartsRuleView{"DartsRuleView"};

/// Today's prizes are won; a play that is bought now only counts for the record.
struct MiniGameLimitAnswer {
  bool goesOn = false;
};
inline constexpr Popup<None, MiniGameLimitAnswer> kMiniGameRewardLimitConfirmView{"MiniGameRewardLimitConfirmView"};

}  // namespace qel
