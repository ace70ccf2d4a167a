#include "server/features/eventpoints/DailyCombo.h"

#include <algorithm>
#include <utility>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/eventpoints.h"
#include "qel/battle/controller/PerformedCombos.h"
#include "qel/gameplay/eventpoints/model/ComboEvent.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"

namespace qel {
namespace {

constexpr const char* kRewarded = "player.globalEggs.customEgg.comboArtData.todayRewarded";
// The player's secret with the combo of the last fight that has begun. The fight may end on another day.
constexpr const char* kArt = "eventpoints.comboArt";
// The player's secret: whether that fight had the combo.
constexpr const char* kEarned = "eventpoints.comboEarned";

AnswerTo<protocol::eventpoints::Found> takePrize(PlayerData& player, const Nothing&) {
  if (player.at(kRewarded).boolean()) return protocol::develop::kAlreadyDone;
  if (!player.secret(kEarned).boolean()) return protocol::develop::kConditionMissing;
  player.secret(kEarned) = false;
  player.set(kRewarded, true);
  return protocol::eventpoints::Found{give(player, player.world().config().constant("Combo_Reward").view())};
}

/// Mails a prize that was earned and not taken.
void postPrize(PlayerData& player) {
  if (player.at(kRewarded).boolean() || !std::as_const(player).secret(kEarned).boolean()) return;
  player.secret(kEarned) = false;
  player.set(kRewarded, true);
  sendMail(player, "Mail_Combo", {}, player.world().config().constant("Combo_Reward"));
}

}  // namespace

Value beginDailyCombo(PlayerData& player) {
  postPrize(player);
  const Value& arts = player.world().config().constant("Combo_Arts");
  const auto day = player.world().get<TimeUtil>().today();
  const Value art = arts.at(static_cast<std::size_t>(day) % std::max<std::size_t>(arts.size(), 1));
  player.secret(kArt) = art;
  player.secret(kEarned) = false;
  return art;
}

void endDailyCombo(PlayerData& player, const BattleRecorder& records) {
  ComboEvent today(player.world());
  today.syncComboArt(player.secret(kArt));
  const auto combos = performedCombos(records, player.roleId());
  player.secret(kEarned) = std::ranges::any_of(combos, [&](const auto& combo) { return today.isEarnedBy(combo); });
}

void serveDailyCombo(Server& server) {
  server.handle(protocol::eventpoints::kTriggerComboReward, takePrize);
  server.onNewDay([](PlayerData& player) {
    postPrize(player);
    if (player.at(kRewarded).boolean()) player.set(kRewarded, false);
  });
}

}  // namespace qel
