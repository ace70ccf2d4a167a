#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/minigame/model/MiniGameConfig.h"

namespace qel {

/// The best plays of a game. Whoever opens it has loaded the first rows.
struct ShowMiniGameRank {
  MiniGameEvn evn = MiniGameEvn::kClub;
  std::string type;        // a MiniGameType
  std::string activityId;  // of a game that visits
  int rankNum = 0;         // places that are shown at most; 0 for all
  FIELDS(evn, type, activityId, rankNum)
};
inline constexpr View<ShowMiniGameRank> kMiniGameRankView{"MiniGameRankView"};

}  // namespace qel
