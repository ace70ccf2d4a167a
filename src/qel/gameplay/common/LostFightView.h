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
  double hp = 0, hpTotal = 0;    // what the opponents had left
  int enemyCount = 0;            // of them were left; 0 where that is not told
  std::string pointId;           // of the campaign, or ""
  std::string teamType;          // TeamType; "" is the point's own, or the main team
  bool growthHelps = true;       // false where rivals grow along: then no way to grow is offered
  std::function<void()> closed;  // by default back to the map
  struct Rules {
    std::vector<std::string> text;  // text keys
    FIELDS(text)
  };
  Rules spRule;                        // what was special about this fight
  std::function<void()> rankCallback;  // shows how others did here
  std::string encourageText;           // a text key; by default one of ours
  std::string combatCmpRid;            // the player who has won, to compare teams with; "" when it was nobody's
  std::string combatCmpType = protocol::playerinfo::CombatCmpType::kArena;
  FIELDS(hp, hpTotal, enemyCount, pointId, teamType, spRule, encourageText, combatCmpRid, combatCmpType)
};
inline constexpr View<LostFight> kNewStageLoseView{"NewStageLoseView"};

}  // namespace qel
