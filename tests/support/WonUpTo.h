#pragma once

#include <string>
#include <utility>

#include "config/ConfigReader.h"
#include "protocol/stage.h"
#include "server/core/Server.h"

namespace qel {

/// Gives a player all victories of the Play up to a point, each with so many stars. "M02P05" is 2-5; "E02P04" means the
/// Gala alone.
///
///   newPlayer().with(wonUpTo("M02P05"))
///   wonUpTo("M02P05")(client.player())
inline auto wonUpTo(std::string last, int stars = 0) {
  return [last = std::move(last), stars](PlayerData& player) {
    for (const std::string& point : player.world().config().getKeysOfTable("StagePoint")) {
      const std::string map = point.substr(0, 3);
      // Some hang beside the way: M03H01.
      if (point[0] != last[0] || point[3] != 'P' || point > last) continue;
      player.set(protocol::stage::pointPath(map, point, "isPass"), true);
      if (stars > 0) player.set(protocol::stage::pointPath(map, point, "stars"), stars);
    }
  };
}

}  // namespace qel
