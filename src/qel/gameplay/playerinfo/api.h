#pragma once

#include <string>

#include "protocol/playerinfo.h"
#include "qel/base/View.h"

namespace qel {

using protocol::playerinfo::CombatCmpType;

/// The contest from which a player's card was opened, or kCommon.
struct PlayerInfoShowEvn {
  static constexpr const char *kCommon = CombatCmpType::kCommon, *kArena = CombatCmpType::kArena,
                              *kClubArena = CombatCmpType::kClubArena, *kCrossArena = CombatCmpType::kCrossArena;
};

struct ShowPlayerInfo {
  // The player's card, as protocol/playerinfo.h describes it.
  Value record;
  std::string showType = PlayerInfoShowEvn::kCommon;
  bool isGroupArena = false;
  // The themeId of a club fight, and content and time of a chat message that can be reported.
  Value extraData;
  struct Style {
    bool hideMessBtn = false, hideAllBtn = false, hideCompareBtn = false, onlyShowTeam = false, hidePkBtn = false;
    FIELDS(hideMessBtn, hideAllBtn, hideCompareBtn, onlyShowTeam, hidePkBtn)
  } style;
  bool btnBlackShow = true;
  FIELDS(record, showType, isGroupArena, extraData, style, btnBlackShow)
};
inline constexpr Popup<ShowPlayerInfo> kPlayerInfoView{"playerInfoView"};

/// Compares two teams side by side, and shows where the player's own could grow.
struct CombatCompare {
  // The answer of kCompareTeams, and the request.
  Value data;
  protocol::playerinfo::Rival asked;
  FIELDS(data, asked)
};
inline constexpr Popup<CombatCompare> kCombatCompareView{"CombatCompareView"};

}  // namespace qel
