/*
 * Turns the AI kind in a player's setup into the matching strategy object and copies the setup's
 * enabled flag to it.
 */
#include "qel/battle/ai/AutoStrategy.h"

#include "qel/battle/ai/ComboHumanStrategy.h"
#include "qel/battle/ai/TurnStrategy.h"

namespace qel {

std::unique_ptr<AutoStrategy> makeAutoStrategy(DualPlayerLogic& logic, BattlePlayer& player, std::int64_t seed,
                                               AutoStrategy::Send send) {
  const AISetup& setup = player.setup().ai;
  std::unique_ptr<AutoStrategy> strategy;
  // `send` is moved in three places, but a setup has one kind, so at most one of them runs.
  if (setup.kind == AIKind::Generic) strategy = std::make_unique<GenericStrategy>(logic, player, seed, std::move(send));
  if (setup.kind == AIKind::ComboHuman)
    strategy = std::make_unique<ComboHumanStrategy>(logic, player, seed, std::move(send));
  if (setup.kind == AIKind::Turns) strategy = std::make_unique<TurnStrategy>(logic, player, seed, std::move(send));
  if (strategy) strategy->enabled = setup.enabled;
  return strategy;
}

}  // namespace qel
