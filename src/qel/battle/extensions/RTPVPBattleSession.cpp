/*
 * Turns a season's rule row and the data of two players into one battle setup. Both sides pass
 * through the same lambda, called with the arguments swapped, so they differ only in their id
 * prefix and in whose combat value counts as the rival's.
 */
#include "qel/battle/extensions/RTPVPBattleSession.h"

#include <stdexcept>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/battle/extensions/BattleBuilder.h"

namespace qel {

BattleSetup rtpvpBattle(World& world, std::string_view rule, const Value& playerA, const Value& playerB) {
  const auto season = world.config().row<"RTPKRule">(rule);
  // An unknown rule stops here, before the builder reads a column of the row.
  if (season.isNull()) throw std::runtime_error("No config record for season: " + std::string(rule));
  const BattleBuilder builder(world);
  BattleSetup setup =
      builder.battle(season["BattleConfig"].view(), season["BattleMatrix"].view(), season["VictoryConditions"]);
  const Value& coefficient = world.config().constant("DateBattle_PowPunish");
  const auto side = [&](const Value& own, const Value& rival, std::string_view prefix) {
    PlayerSetup player = builder.human(own, prefix, {coefficient, rival["combat"].number(), own["combat"].number()});
    player.ai.enabled = false;
    return player;
  };
  builder.setPlayers(setup, side(playerA, playerB, "a"), side(playerB, playerA, "b"));
  return setup;
}

}  // namespace qel
