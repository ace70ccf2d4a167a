#pragma once

#include <initializer_list>
#include <string>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/battle/extensions/RTPVPBattleSession.h"
#include "qel/gameplay/ladder/model/LentHeroes.h"

namespace qel {

/// The cards with which sides in tests fight, and the computer's rules for them.
inline const Value& lentHand(World& world) { return world.config().requireRecordById("RTPKGrade", "5")["Hand"]; }

/// One side of a live fight, with heroes that are lent to both players.
inline Value lentSide(World& world, const std::string& rid, std::initializer_list<const char*> heroes) {
  Value waves = Value::map();
  for (const std::string id : heroes) waves.set(std::to_string(waves.size() + 1), "RTPK_" + id);
  return LentHeroes(world).side(Value::map({{"rid", rid}, {"nickname", rid}}), waves, lentHand(world), 0);
}

/// A live fight as clients make it, without the computer's rules for either side.
inline BattleSetup lentFight(World& world, const std::string& a, const std::string& b) {
  return rtpvpBattle(world, "RTPK_Rule1", lentSide(world, a, {"H011", "H012", "H002", "H007", "H008", "H009"}),
                     lentSide(world, b, {"H014", "H019", "H015", "H016", "H023", "H024"}));
}

/// The same fight as the server makes it, which plays for whoever is away.
inline BattleSetup lentFightOnServer(World& world, const std::string& a, const std::string& b) {
  BattleSetup setup = lentFight(world, a, b);
  const Value& hand = lentHand(world);
  for (PlayerSetup* player : {&setup.playerA, &setup.playerB}) {
    player->ai = BattleBuilder(world).strategy(AIKind::ComboHuman, hand["AiRules"], *player, hand);
    player->ai.enabled = false;
  }
  return setup;
}

}  // namespace qel
