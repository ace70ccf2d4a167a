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

constexpr const char* kRewardedPath = "player.globalEggs.customEgg.comboArtData.todayRewarded";
// Key in PlayerData::secret: the combo that the player's last fight asked for. The fight may end on another day.
constexpr const char* kComboKey = "eventpoints.comboArt";
// Key in PlayerData::secret: whether the player has played the combo in his last fight and not taken the reward.
constexpr const char* kEarnedKey = "eventpoints.comboEarned";

AnswerTo<protocol::eventpoints::FoundRewards> takeReward(PlayerData& player, const Nothing&) {
  if (player.at(kRewardedPath).boolean()) return protocol::develop::kAlreadyDone;
  if (!player.secret(kEarnedKey).boolean()) return protocol::develop::kConditionMissing;
  player.secret(kEarnedKey) = false;
  player.set(kRewardedPath, true);
  return protocol::eventpoints::FoundRewards{give(player, player.world().config().constant("Combo_Reward").view())};
}

/// Mails the reward for a combo if the player has earned it and not taken it.
void mailReward(PlayerData& player) {
  if (player.at(kRewardedPath).boolean() || !std::as_const(player).secret(kEarnedKey).boolean()) return;
  player.secret(kEarnedKey) = false;
  player.set(kRewardedPath, true);
  sendMail(player, "Mail_Combo", {}, player.world().config().constant("Combo_Reward"));
}

}  // namespace

Value beginDailyCombo(PlayerData& player) {
  mailReward(player);
  const Value& arts = player.world().config().constant("Combo_Arts");
  const auto day = player.world().get<TimeUtil>().today();
  const Value art = arts.at(static_cast<std::size_t>(day) % std::max<std::size_t>(arts.size(), 1));
  player.secret(kComboKey) = art;
  player.secret(kEarnedKey) = false;
  return art;
}

void endDailyCombo(PlayerData& player, const BattleRecorder& records) {
  ComboEvent today(player.world());
  today.syncComboArt(player.secret(kComboKey));
  const auto combos = performedCombos(records, player.roleId());
  player.secret(kEarnedKey) = std::ranges::any_of(combos, [&](const auto& combo) { return today.isEarnedBy(combo); });
}

void serveDailyCombo(Server& server) {
  server.handle(protocol::eventpoints::kTriggerComboReward, takeReward);
  server.onNewDay([](PlayerData& player) {
    mailReward(player);
    if (player.at(kRewardedPath).boolean()) player.set(kRewardedPath, false);
  });
}

}  // namespace qel
