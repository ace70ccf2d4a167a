/*
 * Keeps the stamina of a battle in step with its `refunded` flag. refundBattle returns the full
 * cost and sets the flag, payRefundedBattle takes the cost again and clears it, and giveUpBattle
 * drops the battle and returns only a part.
 */
#include "server/features/stage/OpenBattle.h"

#include "qel/gameplay/stage/model/StagePoints.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/Goods.h"

namespace qel {
namespace {

const BaseStagePoint* pointOf(PlayerData& player, const Value& open) {
  return player.world().get<Stages>().getPointById(open["pointId"].view());
}

Amounts stamina(std::int64_t amount) { return {{std::string(CurrencyIdKind::kPower), amount}}; }

}  // namespace

void giveUpBattle(PlayerData& player, const char* battle) {
  // Emptied first, so that a second call no longer finds this battle.
  const Value open = std::exchange(player.secret(battle), {});
  const BaseStagePoint* point = pointOf(player, open);
  // After a refund the player already has the full cost back, so no part is added.
  if (point && !open["refunded"].boolean()) give(player, stamina(point->getConfig()["StaminaBack"].integer()));
}

void refundBattle(PlayerData& player, const char* battle) {
  Value& open = player.secret(battle);
  const BaseStagePoint* point = pointOf(player, open);
  if (!point || open["refunded"].boolean()) return;
  open.set("refunded", true);
  give(player, stamina(point->getCostEnergy()));
}

int payRefundedBattle(PlayerData& player, const char* battle) {
  const Value& open = player.secret(battle);
  const BaseStagePoint* point = pointOf(player, open);
  if (!point || !open["refunded"].boolean()) return 0;
  if (const int code = spend(player, stamina(point->getCostEnergy()))) return code;
  // Cleared only once the payment succeeded; otherwise the battle stays refunded.
  player.secret(battle).set("refunded", false);
  return 0;
}

}  // namespace qel
