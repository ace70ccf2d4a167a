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
  // What the opponents had left.
  double hp = 0, hpTotal = 0;
  // Of them were left; 0 where that is not told.
  int enemyCount = 0;
  // Of the campaign, or ""
  std::string pointId;
  // TeamType; "" is the point's own, or the main team.
  std::string teamType;
  // False where rivals grow along: then no way to grow is offered.
  bool growthHelps = true;
  // By default back to the map.
  std::function<void()> closed;
  struct Rules {
    // text keys
    std::vector<std::string> text;
    FIELDS(text)
  };
  // What was special about this fight.
  Rules spRule;
  // Shows how others did here.
  std::function<void()> rankCallback;
  // A text key; by default one of ours.
  std::string encourageText;
  // The player who has won, to compare teams with; "" when it was nobody's.
  std::string combatCmpRid;
  std::string combatCmpType = protocol::playerinfo::CombatCmpType::kArena;
  FIELDS(hp, hpTotal, enemyCount, pointId, teamType, spRule, encourageText, combatCmpRid, combatCmpType)
};
inline constexpr Popup<LostFight> kNewStageLoseView{"NewStageLoseView"};

}  // namespace qel
