#pragma once

#include <map>
#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/ladder/model/LadderSeason.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

class Figure;
class Node;
class World;

// The screens for the steps of a match, in their order. Only the Ladder itself opens them.
inline constexpr View<> kLadderMatchView{"LadderMatchView"};
inline constexpr View<> kLadderBanpickView{"ladderBanpick"};
inline constexpr View<> kLadderLoadingView{"ladderLoading"};
inline constexpr View<> kLadderEmbattleView{"ladderEmbattle"};

/// What a match has changed, for both sides.
struct LadderResult {
  struct Side {
    int win = 0;
    // The grade and score before the match.
    int grade = 1, score = 0;
    int newGrade = 1, newScore = 0;
    // The energy that the side has spent on cards, in thousandths.
    double useEnergy = 0;
    int deadHeroCnt = 0;
    FIELDS(win, grade, score, newGrade, newScore, useEnergy, deadHeroCnt)
  };
  struct Fight {
    // The results of both players, by role id.
    std::map<std::string, Side> results;
    FIELDS(results)
  };
  Fight fightResult;
  Rewards reward;
  // The status before the match.
  LadderChallengeStatus status = LadderChallengeStatus::kNormal;
  LadderRival rival;
  // The place among the best players after the match; 0 for all others.
  int rank = 0;
  // The matches of the series to which this one belongs, 1 for a win.
  std::vector<int> series;
  // The match was given up too early to bring rewards, so it doesn't count as one of today's paid matches.
  bool tooShort = false;
  // The player has seen the fight to its end on this device, so he can replay it.
  bool watched = true;
  FIELDS(rank, series, tooShort, watched, fightResult, reward, status, rival)
};
inline constexpr Popup<LadderResult> kLadderResultView{"ladderResultView"};
inline constexpr Popup<> kLadderRuleView{"ladderRuleView"};
/// What is different this season.
inline constexpr Popup<> kLadderThemeView{"ladderThemeView"};
/// The rewards of a season: tab 1 for the best grade, tab 2 for places in the highest grade.
struct ShowLadderRewards {
  int tabType = 1;
  FIELDS(tabType)
};
inline constexpr Popup<ShowLadderRewards> kLadderRankRewardView{"ladderRankRewardView"};

/// Puts the hero of a player's portrait on a place, instead of the figure that was there.
Figure& standOn(World& world, Node& place, std::string_view headId, float scale, bool mirrored = false);
/// Turns a figure into a shadow.
void makeShadow(Node& figure);

}  // namespace qel
