#pragma once

#include <string>

#include "protocol/develop.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/Reborn.h"
#include "server/core/CallHandler.h"
#include "server/core/Goods.h"
#include "server/core/Server.h"

/// What the files of this folder share. Each file answers the requests about one part of a player's growth. The rules
/// are in the models.
namespace qel::develop {

using namespace protocol::develop;

void heroes(Server& server);
void skills(Server& server);
void equips(Server& server);
void souls(Server& server);
void sects(Server& server);
void heritage(Server& server);
void potentials(Server& server);
void reborn(Server& server);
void bag(Server& server);
void recruit(Server& server);
void teams(Server& server);
void profile(Server& server);

/// Stores the combat of the player's strongest heroes, as others see it.
void storeTopCombat(PlayerData& player);

/// The text key that tells why a player can't be called that, or "".
std::string refusedName(Server& server, PlayerData& player, const std::string& name);

/// Locks refined attributes that a piece of equipment may not have since it was reset, and unlocks them once it has
/// grown back. Call it after every change of a piece's stars, quality or refining.
void refreshRebornLocks(PlayerData& player, const HeroEquip& equip);

/// A request about a hero: its handler gets the player, the hero, and what was asked for, if it wants that. Heroes that
/// the player lacks are refused.
template <class Params, class Reply, class Handler>
void handleHero(Server& server, const Ask<Params, Reply>& ask, Handler handler) {
  server.handle(ask, [handler = std::move(handler)](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
    Hero* hero = player.world().get<HeroList>().getHeroById(asked.heroId);
    if (!hero) return kHeroNotOwned;
    return callHandler(handler, asked, player, *hero);
  });
}

/// 0 when the step may be taken and is paid for, else the code to refuse with.
inline int pay(PlayerData& player, const GrowthStep& step) {
  return step.refusal ? step.refusal : spend(player, step.costs);
}

/// pay() for growth that a reset can take back: `type` is a HeroRebornType. The costs are noted, because the reset
/// gives them back; `worth` is noted instead where something else was paid. For stars of equipment, `equipType` is the
/// piece, from 1.
int payToGrow(PlayerData& player, const Hero& hero, std::string_view type, const GrowthStep& step);
int payToGrow(PlayerData& player, const Hero& hero, std::string_view type, const GrowthStep& step, const Amounts& worth,
              int equipType = 1);

/// Gives a hero experience that comes from no items; a reset gives it back as items. HeroGrowth works out `after`.
void giveExp(PlayerData& player, const Hero& hero, const HeroGrowth::ExpResult& after);

}  // namespace qel::develop
