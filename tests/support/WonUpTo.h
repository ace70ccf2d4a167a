#pragma once

#include <string>
#include <utility>

#include "config/ConfigReader.h"
#include "protocol/stage.h"
#include "server/core/Server.h"

namespace qel {

/// Marks one point as won, with so many stars.
inline void setWon(PlayerData& player, const std::string& point, int stars) {
  const std::string map = player.world().config().getRecordById("StagePoint", point)["Map"].text();
  player.set(protocol::stage::pointPath(map, point, "isPass"), true);
  if (stars > 0) player.set(protocol::stage::pointPath(map, point, "stars"), stars);
}

/// Marks all points of the main campaign up to `last` as won, each with so many stars. "M02P05" is 2-5; "E02P04" marks
/// only elite points. Hidden points, such as M03H01, are not included.
///
///   newPlayer().with(wonUpTo("M02P05"))
///   wonUpTo("M02P05")(client.player())
inline auto wonUpTo(std::string last, int stars = 0) {
  return [last = std::move(last), stars](PlayerData& player) {
    ConfigReader& config = player.world().config();
    // A misspelt id must fail, or the test would play with another progress than it says.
    config.requireRecordById("StagePoint", last);
    for (const std::string& point : config.getKeysOfTable("StagePoint"))
      if (point[0] == last[0] && point[3] == last[3] && point <= last) setWon(player, point, stars);
  };
}

/// Marks all points as won: main, elite, hard and hidden ones.
inline auto wonAll(int stars = 0) {
  return [stars](PlayerData& player) {
    for (const std::string& point : player.world().config().getKeysOfTable("StagePoint")) setWon(player, point, stars);
  };
}

}  // namespace qel
