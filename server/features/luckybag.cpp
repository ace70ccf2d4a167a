// Wexlo's bag: one thing from each of its slots, for one price, while he is in town.
#include "protocol/luckybag.h"

#include <utility>

#include "common/OneOf.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/luckybag/model/LuckBagModel.h"
#include "server/core/Goods.h"
#include "server/core/Lived.h"
#include "server/core/Mail.h"
#include "server/features/recharge/Till.h"

namespace qel {
namespace {

using namespace protocol::luckybag;
namespace codes = protocol::develop;

// A secret: the things in the last bag, for a player who pays when Wexlo has left.
constexpr const char* kLastBag = "luckybag.last";
// A secret: earlier bags as they were left, by their "endTime", because the clock may come back to one.
constexpr const char* kLeftBags = "luckybag.left";
// A secret: the "endTime" of the bag for which the player is about to pay.
constexpr const char* kOrdered = "luckybag.ordered";

const LuckBagModel& bag(PlayerData& player) { return player.world().get<LuckBagModel>(); }

/// Draws one reward for each slot, if possible not the one in `before`. All rewards of a slot are worth the same. Those
/// that the player can't use yet are left out.
Value drawRewards(PlayerData& player, RowOf<"MysteryShop"> row, const Rewards& before) {
  Value rewards = Value::list();
  for (std::size_t slot = 0; slot < row["Slots"].size(); ++slot) {
    Value useful = Value::list(), others = Value::list();
    for (Value thing : row["Slots"].at(slot).items()) {
      if (!SystemKeeper(player.world()).isUnlock(thing["Unlock"].view())) continue;
      thing.erase("Unlock");
      useful.push(thing);
      if (slot >= before.size() || thing["code"].view() != before[slot].code) others.push(thing);
    }
    const Value& from = others.empty() ? useful : others;
    rewards.push(oneOf(player.world().random(), from));
  }
  return rewards;
}

/// Whether the player's bag belongs to Wexlo's present visit. A bag that ends later than this visit
/// comes from a day when the clock was ahead.
bool isOfThisVisit(PlayerData& player) {
  const auto row = bag(player).getConfig();
  const ActivityWindow visit = windowOf(player.world(), row["Time"].view(), row["TimeFactor"]);
  return bag(player).getEndTime() > player.world().serverMillis() && bag(player).getEndTime() <= visit.finish * 1000;
}

/// Whether the player is about to pay for the bag of an earlier visit.
bool paysForEarlierBag(PlayerData& player) {
  const Value& ordered = std::as_const(player).secret(kOrdered);
  return !ordered.isNull() && ordered.integer() != bag(player).getEndTime();
}

void openOrClose(PlayerData& player) {
  World& world = player.world();
  const std::int64_t now = world.serverMillis();
  const bool had = !bag(player).getShopType().empty();
  if (had && isOfThisVisit(player)) return;
  if (had && !paysForEarlierBag(player)) player.secret(kLastBag) = player.at(kBag + ".rewards");
  if (had) keepInterrupted(player.secret(kLeftBags), bag(player).getEndTime(), player.at(kBag));
  for (const std::string& id : world.config().getKeysOfTable("MysteryShop")) {
    const auto row = world.config().row<"MysteryShop">(id);
    const ActivityWindow window = windowOf(world, row["Time"].view(), row["TimeFactor"]);
    if (!window.holds(now / 1000) || !SystemKeeper(world).isConditionReached(row["ClientCondition"])) continue;
    const Value left = takeInterrupted(player.secret(kLeftBags), window.finish * 1000);
    player.set(kBag, left.isMap() ? left
                                  : Value::map({{"shopType", id},
                                                {"endTime", window.finish * 1000},
                                                {"rewards", drawRewards(player, row, {})},
                                                {"buyTimes", 0},
                                                {"refreshTimes", 0}}));
    return;
  }
  // The client is told only when no other bag follows: the push comes after the data, and would take away the new bag.
  if (!had) return;
  player.remove(kBag);
  player.push(kBagGone, {});
}

int swap(PlayerData& player, const SwapBag& asked) {
  openOrClose(player);
  if (bag(player).getShopType().empty() || asked.shopId != bag(player).getShopType()) return codes::kLocked;
  const auto cost = bag(player).getRefreshCost();
  if (!cost || bag(player).isSoldOut()) return codes::kNoTimesLeft;
  if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), *cost}})) return code;
  player.set(kBag + ".rewards", drawRewards(player, bag(player).getConfig(), bag(player).getShopRewards()));
  player.add(kBag + ".refreshTimes", 1);
  return GS_SUCCESS;
}

/// The row that a payment is for; "" for other things.
std::string bagFor(PlayerData& player, std::string_view payId) {
  ConfigReader& config = player.world().config();
  for (const std::string& id : config.getKeysOfTable("MysteryShop"))
    if (config.row<"MysteryShop">(id)["Pay"].view() == payId) return id;
  return {};
}

/// Gives the things in a paid bag: by letter if Wexlo has left meanwhile, even when he is back with another bag.
Value deliver(PlayerData& player, const std::string& payId) {
  if (!bag(player).getShopType().empty() && !paysForEarlierBag(player)) {
    player.add(kBag + ".buyTimes", 1);
    return give(player, writeFields(bag(player).getShopRewards()));
  }
  sendMail(player, "Mail_Activity_Goal", Value::map({{"mysteryShopId", bagFor(player, payId)}}),
           std::as_const(player).secret(kLastBag));
  return Value::list();
}

}  // namespace

namespace features {

void luckybag(Server& server) {
  server.onLogin(openOrClose);
  server.onNewDay(openOrClose);
  server.handle(kSwapBag, swap);
  server.get<Till>().add(
      {.knows = [](PlayerData& player, const std::string& payId) { return !bagFor(player, payId).empty(); },
       .mayBuy =
           [](PlayerData& player, const std::string&) {
             openOrClose(player);
             if (bag(player).getShopType().empty() || bag(player).isSoldOut()) return false;
             player.secret(kOrdered) = bag(player).getEndTime();
             return true;
           },
       .deliver = deliver});
}

}  // namespace features
}  // namespace qel
