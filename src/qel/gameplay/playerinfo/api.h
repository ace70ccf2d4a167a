#pragma once

#include <string>

#include "protocol/playerinfo.h"
#include "qel/base/View.h"

namespace qel {

using protocol::playerinfo::CombatCmpType;

/// From where a card was opened.
struct PlayerInfoShowEvn {
  static constexpr const char *kCommon = CombatCmpType::kCommon, *kArena = CombatCmpType::kArena,
                              *kClubArena = CombatCmpType::kClubArena, *kCrossArena = CombatCmpType::kCrossArena;
};

struct ShowPlayerInfo {
  // As protocol/playerinfo.h describes it.
  Value record;
  std::string showType = PlayerInfoShowEvn::kCommon;
  bool isGroupArena = false;
  // themeId; content and time of a message that may be reported.
  Value extraData;
  struct Style {
    bool hideMessBtn = false, hideAllBtn = false, hideCompareBtn = false, onlyShowTeam = false, hidePkBtn = false;
    FIELDS(hideMessBtn, hideAllBtn, hideCompareBtn, onlyShowTeam, hidePkBtn)
  } style;
  bool btnBlackShow = true;
  FIELDS(record, showType, isGroupArena, extraData, style, btnBlackShow)
};
inline constexpr Popup<ShowPlayerInfo> kPlayerInfoView{"playerInfoView"};

/// Two teams beside each other, and where the player's own could grow.
struct CombatCompare {
  // The answer of kCompareTeams.
  Value data;
  FIELDS(data)
};
inline constexpr Popup<CombatCompare> kCombatCompareView{"CombatCompareView"};

}  // namespace qel
