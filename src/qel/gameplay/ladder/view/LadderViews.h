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

// The steps of a match, in their order. Nobody else opens them.
inline constexpr View<> kLadderMatchView{"LadderMatchView"};
inline constexpr View<> kLadderBanpickView{"ladderBanpick"};
inline constexpr View<> kLadderLoadingView{"ladderLoading"};
inline constexpr View<> kLadderEmbattleView{"ladderEmbattle"};

/// What a match has changed, for both sides.
struct LadderResult {
  struct Side {
    int win = 0;
    // Before
    int grade = 1, score = 0;
    int newGrade = 1, newScore = 0;
    // In thousandths
    double useEnergy = 0;
    int deadHeroCnt = 0;
    FIELDS(win, grade, score, newGrade, newScore, useEnergy, deadHeroCnt)
  };
  struct Fight {
    // By role id
    std::map<std::string, Side> results;
    FIELDS(results)
  };
  Fight fightResult;
  Rewards reward;
  // Before
  LadderChallengeStatus status = LadderChallengeStatus::kNormal;
  LadderRival rival;
  // Among the best, after it.
  int rank = 0;
  // Of the series that it belongs to: 1 for each match that was won.
  std::vector<int> series;
  // Given up at once: it paid nothing, and the paid match is left.
  bool tooShort = false;
  // The fight, to its end, on this device: it can show it again.
  bool watched = true;
  FIELDS(rank, series, tooShort, watched, fightResult, reward, status, rival)
};
inline constexpr Popup<LadderResult> kLadderResultView{"ladderResultView"};
inline constexpr Popup<> kLadderRuleView{"ladderRuleView"};
/// What is different this season.
inline constexpr Popup<> kLadderThemeView{"ladderThemeView"};
/// What a season pays: for the best grade, and for places on the Moon.
struct ShowLadderRewards {
  int tabType = 1;
  FIELDS(tabType)
};
inline constexpr Popup<ShowLadderRewards> kLadderRankRewardView{"ladderRankRewardView"};

/// The hero behind a player's head, on that place, in place of whoever stood there.
Figure& standOn(World& world, Node& place, std::string_view headId, float scale, bool mirrored = false);
/// A puppet of which only the shadow can be seen.
void makeShadow(Node& figure);

}  // namespace qel
