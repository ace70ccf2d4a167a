#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/minigame/model/MiniGameConfig.h"

namespace qel {

/// The best plays of a game. Whoever opens it has loaded the first rows.
struct ShowMiniGameRank {
  MiniGameEvn evn = MiniGameEvn::kClub;
  // a MiniGameType
  std::string type;
  // Of a game that visits.
  std::string activityId;
  // Places that are shown at most; 0 for all.
  int rankNum = 0;
  FIELDS(evn, type, activityId, rankNum)
};
inline constexpr Popup<ShowMiniGameRank> kMiniGameRankView{"MiniGameRankView"};

}  // namespace qel
