#pragma once

#include <string>
#include <utility>

#include "config/ConfigReader.h"
#include "protocol/stage.h"
#include "server/core/Server.h"

namespace qel {

/// One victory, with so many stars.
inline void setWon(PlayerData& player, const std::string& point, int stars) {
  const std::string map = player.world().config().getRecordById("StagePoint", point)["Map"].text();
  player.set(protocol::stage::pointPath(map, point, "isPass"), true);
  if (stars > 0) player.set(protocol::stage::pointPath(map, point, "stars"), stars);
}

/// Gives a player all victories of the Play up to a point, each with so many stars. "M02P05" is 2-5; "E02P04" means the
/// Gala alone. What hangs beside the way, such as M03H01, is not among them.
///
///   newPlayer().with(wonUpTo("M02P05"))
///   wonUpTo("M02P05")(client.player())
inline auto wonUpTo(std::string last, int stars = 0) {
  return [last = std::move(last), stars](PlayerData& player) {
    ConfigReader& config = player.world().config();
    // With a misspelt one a test would play as somebody else.
    config.requireRecordById("StagePoint", last);
    for (const std::string& point : config.getKeysOfTable("StagePoint"))
      if (point[0] == last[0] && point[3] == last[3] && point <= last) setWon(player, point, stars);
  };
}

/// The same for everything: the Play, the Gala, and what hangs beside them.
inline auto wonAll(int stars = 0) {
  return [stars](PlayerData& player) {
    for (const std::string& point : player.world().config().getKeysOfTable("StagePoint")) setWon(player, point, stars);
  };
}

}  // namespace qel
