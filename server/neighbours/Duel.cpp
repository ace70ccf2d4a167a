/*
 * Fights a duel once with newly drawn seeds and keeps teams, seeds, rules and outcome, but no
 * records. To show the duel, the same battle is run again from the stored parts. Both runs get
 * their setup from setUp(), so the same tables lead to the same fight.
 */
#include "server/neighbours/Duel.h"

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "server/core/Server.h"
#include "server/neighbours/Contest.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

namespace {

BattleSetup setUp(Server& server, const Duel& duel) {
  World& world = server.world();
  return duelBattle(world, world.config().constant(duel.rules), duel.attackers, duel.defenders, "Arena_PowPunish");
}

}  // namespace

Duel fightDuel(Server& server, std::string_view attacker, std::string_view defender, std::string_view rules) {
  World& world = server.world();
  const auto& town = server.get<Neighbours>();
  // The matrix that the rules name is the layout for both teams.
  const std::string matrix = world.config().constant(rules)["BattleMatrix"].text();
  Duel duel;
  duel.rules = rules;
  duel.attackers = town.team(attacker, TeamType::kMain, matrix);
  duel.defenders = town.team(defender, TeamType::kMain, matrix);
  duel.seeds = drawSeeds(world);
  duel.won = BattleSimulator(setUp(server, duel), duel.seeds).run().result == kBattleSideA;
  return duel;
}

Value recordsOf(Server& server, const Duel& duel) {
  BattleSession session(setUp(server, duel), duel.seeds, BattleSession::Sends::Records);
  const bool won = session.simulator().run().result == kBattleSideA;
  // Only a win of side A counts as won, in both runs alike.
  return won == duel.won ? session.resultSummary()["records"] : Value();
}

}  // namespace qel
