// Money: orders and their delivery, and the daily rewards of month cards and members.
#include "protocol/recharge.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/GameConfigs.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/recharge/model/DiscountShop.h"
#include "qel/gameplay/recharge/model/RechargeAndVipModel.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/features/activity/Activities.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/recharge/Till.h"

namespace qel {
namespace {

using namespace protocol::recharge;
namespace codes = protocol::develop;

RechargeAndVipModel& rechargeModel(PlayerData& player) { return player.world().get<RechargeAndVipModel>(); }

AnswerTo<Delivered> claimCard(PlayerData& player, const CardOfMonth& asked) {
  const MonthCardModel* card = rechargeModel(player).getMonthCardById(asked.id);
  if (!card) return codes::kBadRequest;
  if (!card->isActive()) return codes::kConditionMissing;
  if (!card->canReceive()) return codes::kAlreadyDone;
  const std::string reward = card->getDailyReward();
  player.set(kMall + "monthCards." + card->getId() + ".lastRewardTimes", player.world().serverMillis());
  return Delivered{give(player, reward)};
}

AnswerTo<Delivered> claimPrivilege(PlayerData& player, const Privilege& asked) {
  const PrivilegeModel& member = rechargeModel(player).getMember();
  if (asked.type != member.getType()) return codes::kBadRequest;
  if (member.getRewardStatus() == PrivilegeRewardStatus::kHasGot) return codes::kAlreadyDone;
  if (member.getRewardStatus() != PrivilegeRewardStatus::kCanGet) return codes::kConditionMissing;
  const std::string reward = member.getDailyReward();
  player.set(kPrivileges + "member.rewardTime", player.world().serverMillis());
  return Delivered{give(player, reward)};
}

/// The daily reward for so many days.
Value dailyRewards(PlayerData& player, const std::string& reward, std::int64_t days) {
  Rewards shares = RewardSystem(player.world()).getContent(reward);
  for (Reward& share : shares) share.amount *= days;
  return writeFields(shares);
}

/// A member's gifts that nobody took on their day come by letter, also those of a membership that has ended meanwhile.
void mailMissedMemberRewards(PlayerData& player) {
  const PrivilegeModel& member = rechargeModel(player).getMember();
  if (member.getEndTime() == 0 || member.getDailyReward().empty()) return;
  const auto& time = player.world().get<TimeUtil>();
  const std::int64_t end = member.getEndTime() / 1000;
  const std::int64_t yesterday = std::min(time.now() - TimeUtil::kDaySeconds, end);
  // A month that begins at noon touches 31 game days, and a membership can be prolonged some days before its end. A
  // higher number comes only from memberships whose first day isn't known.
  const std::int64_t most = 31 + player.world().config().constant("MemberBuyCondition").integer();
  const std::int64_t missed = std::min(time.daysBetween(member.getRewardTime() / 1000, yesterday), most);
  if (missed <= 0) return;
  player.set(kPrivileges + "member.rewardTime", yesterday * 1000);
  sendMail(player, "Mail_Member_Day", {}, dailyRewards(player, member.getDailyReward(), missed));
}

/// Daily rewards of month cards that nobody took on their day come by letter, so that a card pays for its whole time.
void mailMissedCardRewards(PlayerData& player) {
  const auto& time = player.world().get<TimeUtil>();
  for (const auto& card : rechargeModel(player).getMonthCardList()) {
    if (card->getEndTimes() == -1) continue;
    const std::int64_t end = card->getEndTimes() / 1000;
    const std::int64_t begin = end - std::int64_t{card->getLastDuration()} * TimeUtil::kDaySeconds + 1;
    const std::int64_t yesterday = std::min(time.now() - TimeUtil::kDaySeconds, end);
    // A card that was never claimed has not paid for its first day either.
    const std::int64_t paid = std::max(card->getLastRewardTimes() / 1000, begin - TimeUtil::kDaySeconds);
    const std::int64_t missed = time.daysBetween(paid, yesterday);
    const std::string id = card->getId(), path = kMall + "monthCards." + id;
    const Value words = Value::map({{"mcId", id}, {"Mcard", card->getName()}});
    const std::string reward = card->getDailyReward();
    const bool over = !card->isActive();
    if (missed > 0) {
      player.set(path + ".lastRewardTimes", yesterday * 1000);
      sendMail(player, "Mail_MonthCard_Day", words, dailyRewards(player, reward, missed));
    }
    if (!over) continue;
    sendMail(player, "Mail_MonthCard_End", words);
    player.remove(path);
  }
}

/// Stores the guides to paid rewards that the player can see and hasn't paid enough for yet.
void offerGuides(PlayerData& player) {
  Value guides = Value::list();
  for (const std::string& id : player.world().config().getKeysOfTable("ChargeGuide")) {
    const auto row = player.world().config().row<"ChargeGuide">(id);
    const double needed = row["OpenCondition"]["charge"].at(1).number();
    if (SystemKeeper(player.world()).isConditionReached(row["ShowCondition"]) &&
        rechargeModel(player).getHasChargeNum() < needed)
      guides.push(id);
  }
  player.set("player.chargeGuideInfo.chargeGuides", guides);
}

/// Gives missing VIP experience to players who paid for packs or a membership when these brought none.
void countOldPayments(PlayerData& player) {
  const auto paid = static_cast<std::int64_t>(10 * rechargeModel(player).getHasChargeNum());
  const std::int64_t missing = paid - player.world().get<Player>().getVipExp();
  if (missing > 0) give(player, Amounts{{std::string(CurrencyIdKind::kVipExp), missing}});
}

/// Notes when each pack came within the player's reach, because it counts as new for a day.
void openPacks(PlayerData& player) {
  for (const std::string& id : DiscountShop(player.world()).reached())
    if (player.at(kPacks + "openTimes." + id).isNull())
      player.set(kPacks + "openTimes." + id, player.world().get<TimeUtil>().now());
}

/// Gives the day's play money. The most that a player can hold is a little more than the dearest thing costs.
void givePlayMoney(PlayerData& player) {
  if (player.world().get<GameConfigs>().has("closePlayMoney")) return;
  ConfigReader& config = player.world().config();
  const std::int64_t purse = player.at(kPocketMoney).integer(), most = config.constant("PocketMoney_Most").integer();
  if (purse < most) player.set(kPocketMoney, std::min(purse + config.constant("PocketMoney_Day").integer(), most));
}

/// Activities that sell packs for some days. Each time one begins, its packs can be bought as often as before.
const Activities::Kind kPackActivity = {
    .begin =
        [](PlayerData& player, const std::string&, const ActivityRow& row) {
          for (const Value& id : row.activityConfig["goods"].items()) {
            player.remove(kPacks + "boughtTimes." + id.text());
            player.set(kPacks + "openTimes." + id.text(), player.world().get<TimeUtil>().now());
          }
        },
};

}  // namespace

namespace features {

void recharge(Server& server) {
  server.handle(kOrder, [&server](PlayerData& player, const OrderedGoods& asked) -> AnswerTo<Order> {
    if (const int code = refuseLocked(player, "Charge_System")) return code;
    return server.get<Till>().order(player, asked.payId);
  });
  server.handle(kPayWithPlayMoney, [&server](PlayerData& player, const Payment& asked) -> AnswerTo<Delivered> {
    if (player.world().get<GameConfigs>().has("closePlayMoney")) return codes::kLocked;
    if (!asked.orderId.starts_with(player.roleId() + "-")) return codes::kBadRequest;
    const std::int64_t price = server.get<Till>().owed(player, asked.orderId);
    const std::int64_t purse = player.at(kPocketMoney).integer();
    if (const int days = rechargeModel(player).daysUntil(price); days > 0)
      return player.because(codes::kNotEnough, "Recharge_InDays",
                            Value::map({{"held", purse}, {"price", price}, {"num", days}}));
    if (price > 0) player.set(kPocketMoney, purse - price);
    return server.get<Till>().paid(asked.orderId);
  });
  server.handle(kMonthCardReward, claimCard);
  server.handle(kPrivilegeReward, claimPrivilege);
  server.onNewDay(mailMissedCardRewards);
  server.onNewDay(mailMissedMemberRewards);
  server.onNewDay(givePlayMoney);
  server.get<Activities>().add("PAYSHOP", kPackActivity);
  // What is offered changes with the player's level and with what was paid.
  const auto offer = [](PlayerData& player) {
    openPacks(player);
    offerGuides(player);
  };
  server.onLogin(countOldPayments);
  server.onLogin(offer);
  server.onDeed([offer](PlayerData& player, const Deed& deed) {
    if (deed.kind == DeedKind::kPlayerLevel || deed.kind == DeedKind::kPay) offer(player);
  });
  auto& debug = server.get<DebugOperations>();
  debug.add(138, [](PlayerData& player, const Value& values) {
    give(player, Amounts{{std::string(CurrencyIdKind::kVipExp), values["exp"].integer()}});
    return std::string();
  });
  debug.add(139, [](PlayerData& player, const Value&) {
    const Player& patron = player.world().get<Player>();
    return "level " + std::to_string(patron.getVipLevel()) + ", experience " + std::to_string(patron.getVipExp());
  });
}

}  // namespace features
}  // namespace qel
