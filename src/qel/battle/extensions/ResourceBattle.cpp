/*
 * Adapts a stage battle to a resource point's energy rules and the player's attack bonus, and
 * measures from a battle's summary how much damage the enemies took.
 */
#include "qel/battle/extensions/ResourceBattle.h"

#include <algorithm>

#include "qel/battle/extensions/BattleBuilder.h"

namespace qel {

BattleSetup resourceBattle(World& world, const Value& point, const Value& playerData, double help) {
  BattleSetup setup = stageBattle(world, point, playerData);
  if (const Value& energy = point["Energy"]; energy.isMap()) {
    // Without "base" the value from stageBattle() stays, but without "speed" the rate becomes 1.
    setup.playerA.energy.base = energy["base"].number(setup.playerA.energy.base);
    setup.playerA.energy.speedRate = energy["speed"].number(1);
    setup.playerA.energy.killRecover = energy["kill"].number();
  }
  eachFighter(setup.playerA, [&](UnitData& fighter) { fighter.values.atkrate += help; });
  return setup;
}

double lostHealthShare(const BattleSummary& summary, std::string_view playerId) {
  double left = 0, all = 0;
  for (const auto& [id, side] : summary.players)
    if (id != playerId) {
      left += side.hpTotal;
      all += side.hpMaxTotal;
    }
  // Enemies with 300 of 1000 health left give 0.7; a total of 0 gives 0 instead of a division by
  // zero.
  return all > 0 ? std::clamp(1 - left / all, 0.0, 1.0) : 0;
}

}  // namespace qel
