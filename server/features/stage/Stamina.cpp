#include "server/features/stage/Stamina.h"

#include "qel/gameplay/stage/model/StagePoints.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/Goods.h"

namespace qel {
namespace {

const BaseStagePoint* pointOf(PlayerData& player, const Value& fight) {
  return player.world().get<Stages>().getPointById(fight["pointId"].view());
}

Amounts stamina(std::int64_t amount) { return {{std::string(CurrencyIdKind::kPower), amount}}; }

}  // namespace

Amounts staminaFor(PlayerData& player, const Value& fight) {
  const BaseStagePoint* point = pointOf(player, fight);
  return point ? stamina(point->getCostEnergy()) : Amounts();
}

void softenDefeat(PlayerData& player, const Value& fight) {
  if (const BaseStagePoint* point = pointOf(player, fight))
    give(player, stamina(point->getConfig()["StaminaBack"].integer()));
}

}  // namespace qel
