#pragma once

#include <functional>
#include <string>
#include <vector>

#include "protocol/playerinfo.h"
#include "qel/base/View.h"

namespace qel {

/// A fight was lost, of whatever mode: how close it was, and what would help.
///
///   popup(kNewStageLoseView, {.hp = data["hp"].number(), .hpTotal = data["hpTotal"].number(),
///                             .teamType = std::string(TeamType::kMain), .closed = leave});
struct LostFight {
  // Health that the opponents had left, and had at the beginning.
  double hp = 0, hpTotal = 0;
  // How many opponents were left; 0 when the popup doesn't tell.
  int enemyCount = 0;
  // The point of the campaign, or "".
  std::string pointId;
  // The TeamType that has fought. "" is the team of the point, or else the main team.
  std::string teamType;
  // False when the opponents grow with the player. Then the popup offers no way to get stronger.
  bool growthHelps = true;
  // Called when the popup closes, unless the player has chosen one of the ways to get stronger. Left out, he gets back
  // to the map.
  std::function<void()> closed;
  struct Rules {
    // text keys
    std::vector<std::string> text;
    FIELDS(text)
  };
  // What was special about this fight.
  Rules spRule;
  // Opens a list of how other players did here; without it there is no button.
  std::function<void()> rankCallback;
  // A text key; "" for one of the popup's own.
  std::string encourageText;
  // The player who has won, to compare teams with; "" when the opponents were no player's team.
  std::string combatCmpRid;
  std::string combatCmpType = protocol::playerinfo::CombatCmpType::kArena;
  FIELDS(hp, hpTotal, enemyCount, pointId, teamType, spRule, encourageText, combatCmpRid, combatCmpType)
};
inline constexpr Popup<LostFight> kNewStageLoseView{"NewStageLoseView"};

}  // namespace qel
