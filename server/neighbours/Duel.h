#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "qel/battle/core/BattleSetup.h"

namespace qel {

class Server;

/// A fight between the main teams of two people or neighbours, without input, with all that is needed to show it again.
struct Duel {
  // A row of "ConfigValue" that tells how such duels are fought.
  std::string rules;
  Value attackers, defenders;
  BattleSeeds seeds;
  // The attackers have won.
  bool won = false;
  FIELDS(rules, attackers, defenders, seeds, won)
};

Duel fightDuel(Server& server, std::string_view attacker, std::string_view defender, std::string_view rules);
/// The battle's records, from which clients show the duel. Null when it ends otherwise because the rules have changed
/// since.
Value recordsOf(Server& server, const Duel& duel);

}  // namespace qel
