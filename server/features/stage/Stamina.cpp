/*
 * Derives stamina and experience from the energy cost and the configuration of a stage point.
 * Fights name their point by `pointId`; if there is no such point, the cost is empty and nothing
 * is paid back.
 */
#include "server/features/stage/Stamina.h"

#include "common/Number.h"
#include "qel/gameplay/stage/model/BaseStagePoint.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/gameplay/stage/model/WorldLevel.h"
#include "server/core/Goods.h"

namespace qel {
namespace {

const BaseStagePoint* pointOf(PlayerData& player, const Value& fight) {
  return player.world().get<Stages>().getPointById(fight["pointId"].view());
}

Amounts energy(std::int64_t amount) { return {{std::string(CurrencyIdKind::kPower), amount}}; }

}  // namespace

Amounts staminaFor(PlayerData& player, const Value& fight) {
  const BaseStagePoint* point = pointOf(player, fight);
  return point ? energy(point->getCostEnergy()) : Amounts();
}

VictoryExp giveVictoryExp(PlayerData& player, const BaseStagePoint& point) {
  const std::int64_t exp = point.getCostEnergy();
  // Only the part of the rate above 1 counts, rounded down: a cost of 10 at a rate of 1.25 gives 2
  // on top, 12 in all.
  const auto onTop =
      static_cast<std::int64_t>(floorFixed(static_cast<double>(exp) * (worldLevelRate(player.world()) - 1)));
  give(player, Amounts{{std::string(CurrencyIdKind::kExp), exp + onTop}});
  return {exp, onTop};
}

void payBackPart(PlayerData& player, const Value& fight) {
  if (const BaseStagePoint* point = pointOf(player, fight))
    payBack(player, energy(point->getConfig()["StaminaBack"].integer()), fight["begun"].integer());
}

}  // namespace qel
