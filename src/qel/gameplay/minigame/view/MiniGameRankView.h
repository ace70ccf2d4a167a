#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/minigame/model/MiniGameConfig.h"

namespace qel {

/// The ranking of a game. The caller loads its first places before opening it.
struct ShowMiniGameRank {
  MiniGameEvn evn = MiniGameEvn::kClub;
  // a MiniGameType
  std::string type;
  // The activity as which the game is there for some days; "" for games that are always there.
  std::string activityId;
  // Places that are shown at most; 0 for all.
  int rankNum = 0;
  FIELDS(evn, type, activityId, rankNum)
};
inline constexpr Popup<ShowMiniGameRank> kMiniGameRankView{"MiniGameRankView"};

}  // namespace qel
