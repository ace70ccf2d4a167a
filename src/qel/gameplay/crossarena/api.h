#pragma once

#include <string>
#include <string_view>

#include "qel/base/View.h"

/// The World Stage for other features.
namespace qel {

class Client;

/// "Saltwick": the town that somebody plays for, by his role id.
std::string townOf(Client& client, std::string_view rid);

/// Rivals from eight towns, the player's grade, and three small teams.
struct ShowCrossArena {
  // With the reports on top: somebody has just watched one.
  bool pushReportView = false;
  FIELDS(pushReportView)
};
inline constexpr View<ShowCrossArena> kCrossArenaView{"CrossArenaView"};

enum class CrossArenaRewardView { kIntegral = 1, kUpgrade = 2, kManito = 3, kRule = 4 };
struct ShowCrossArenaReward {
  CrossArenaRewardView curTabType = CrossArenaRewardView::kIntegral;
  FIELDS(curTabType)
};
inline constexpr View<ShowCrossArenaReward> kCrossArenaRewardView{"crossArenaRewardView"};

/// How one gets from grade to grade.
inline constexpr Popup<> kCrossArenaRuleView{"crossArenaRuleView"};

/// Cheers for somebody who plays there.
struct CrossArenaBoost {
  std::string rid, nickName, headImg, headFrame;
  FIELDS(rid, nickName, headImg, headFrame)
};
inline constexpr Popup<CrossArenaBoost> kCrossArenaBoostView{"CrossArenaBoostView"};

}  // namespace qel
