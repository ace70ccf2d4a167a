#pragma once

#include "server/core/Goods.h"
#include "support/TestClient.h"

namespace qel {

/// A player of the level for the first map, with heroes who win there.
inline NewPlayer strongPlayer() {
  return newPlayer().with("player.level", 35).with([](PlayerData& player) {
    // This point opens automatic play.
    player.set("player.stages.M01.points.M01P05.isPass", true);
    for (const char* id : {"H002", "H007", "H008", "H009", "H012"}) {
      give(player, Value::list({Value::map({{"type", 3}, {"code", id}, {"amount", 1}})}));
      player.set(std::string("player.develop.heroes.") + id + ".level", 60);
      player.set(std::string("player.develop.heroes.") + id + ".quality", 44);
    }
    give(player, Amounts{{"IR_MythGrow", 30}});
  });
}

}  // namespace qel
