#pragma once

#include <functional>
#include <string>
#include <vector>

#include "protocol/playerinfo.h"
#include "qel/base/View.h"

namespace qel {

/// Opens the popup about a lost fight of any mode: how close it was, and how the player can get stronger.
///
///   popup(kNewStageLoseView, {.hp = data["hp"].number(), .hpTotal = data["hpTotal"].number(),
///                             .teamType = std::string(TeamType::kMain), .closed = leave});
struct LostFight {
  // The health that the opponents had left at the end, and their health at the beginning.
  double hp = 0, hpTotal = 0;
  // How many opponents were left; 0 when the popup doesn't tell.
  int enemyCount = 0;
  // The point of the campaign, or "".
  std::string pointId;
  // The TeamType that has fought. "" is the team of the point, or else the main team.
  std::string teamType;
  // False when the opponents grow with the player. Then the popup offers no way to get stronger.
  bool growthHelps = true;
  // Called when the popup closes, unless the player has chosen one of the ways to get stronger. Without this function
  // the player gets back to the map.
  std::function<void()> closed;
  struct Rules {
    // The keys of texts that explain the rules.
    std::vector<std::string> text;
    FIELDS(text)
  };
  // The special rules of this fight.
  Rules spRule;
  // Opens a list of how other players did in this fight. Without this function the popup has no button for that.
  std::function<void()> rankCallback;
  // The text key of a sentence that encourages the player; "" for one of the popup's own sentences.
  std::string encourageText;
  // The role id of the player who has won, for comparing the teams; "" when the opponents were no player's team.
  std::string combatCmpRid;
  std::string combatCmpType = protocol::playerinfo::CombatCmpType::kArena;
  FIELDS(hp, hpTotal, enemyCount, pointId, teamType, spRule, encourageText, combatCmpRid, combatCmpType)
};
inline constexpr Popup<LostFight> kNewStageLoseView{"NewStageLoseView"};

}  // namespace qel
