#pragma once

#include <string>
#include <string_view>

#include "qel/base/View.h"

/// The World Stage for other features.
namespace qel {

class Client;

/// The town, which is the server, of the player `rid`: "Saltwick", for example.
std::string townOf(Client& client, std::string_view rid);

/// Opens the main screen of the World Stage.
struct ShowCrossArena {
  // Shows the list of reports, too, because the player has just watched one.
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

/// The popup that says how a player moves up a grade.
inline constexpr Popup<> kCrossArenaRuleView{"crossArenaRuleView"};

/// Asks whether the player wants to pay diamonds to cheer the player with this role id.
struct CrossArenaBoost {
  std::string rid, nickName, headImg, headFrame;
  FIELDS(rid, nickName, headImg, headFrame)
};
inline constexpr Popup<CrossArenaBoost> kCrossArenaBoostView{"CrossArenaBoostView"};

}  // namespace qel
