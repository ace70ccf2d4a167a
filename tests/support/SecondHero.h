#pragma once

#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "server/core/Server.h"

namespace qel {

/// Gives every new player a second hero, Brenic, in the main team. Real players have only one until their second fight,
/// but most tests need a team.
inline void beginWithBrenic(Server& server) {
  server.onNewPlayer([](PlayerData& player) {
    player.set("player.develop.heroes.H002", HeroGrowth(player.world()).newHero("H002"));
    player.set("player.teams.MAIN", TeamRules(player.world()).strongest(TeamType::kMain).toValue());
  });
}

}  // namespace qel
