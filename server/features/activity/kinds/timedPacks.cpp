/*
 * Delivers packs that players pay for while an activity runs, in two kinds. One chooses a single
 * pack for the player at the beginning and keeps a copy of it in the player's data; the other
 * offers several packs and finds the right one by the id of the payment. A payment may arrive when
 * the activity is over, and the activity's data with it. For that case the end handlers note the
 * pack in the player's secret data, from where the payment handlers take it and mail its reward.
 */
#include "config/ConfigReader.h"
#include "qel/gameplay/activity/model/LimitShopActivity.h"
#include "qel/gameplay/activity/model/NewTimeLimitGiftActivity.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"

namespace qel {
namespace {

/// The first pack whose condition the player fulfils.
RowOf<"MazePack"> packOf(PlayerData& player, const ActivityRow& row) {
  // The order of "packs" matters: if the player fulfils the conditions of the second and the third
  // pack, the second is taken. A pack with a stricter condition must therefore stand before a
  // looser one.
  for (const Value& id : row.activityConfig["packs"].items()) {
    const auto pack = player.world().config().requireRow<"MazePack">(id.view());
    if (SystemKeeper(player.world()).isConditionReached(pack["Condition"])) return pack;
  }
  return {};
}

/// Chooses the player's pack. It stays the same until the end, whatever level the player reaches.
void beginTimedPacks(PlayerData& player, const std::string& path, const ActivityRow& row) {
  const auto pack = packOf(player, row);
  const Value& content = rewardContent(player.world(), pack["Reward"].view());
  Value rewards = Value::map();
  // The list becomes a map with the positions as keys: two goods are stored under "0" and "1".
  for (std::size_t i = 0; i < content.size(); ++i) rewards.set(std::to_string(i), content.at(i));
  player.set(path + "rewards", rewards);
  // Besides the running activity, the end handler needs this id, which it notes for late payments.
  player.set(path + "mazePackId", pack["Id"].text());
  player.set(path + "maxTimes", pack["Times"].integer());
  player.set(path + "buyTimes", 0);
  player.set(path + "closeTs", player.at(path + "timeStamp.finishTs"));
}

/// Key in PlayerData::secret: the pack that was sold last, for payments that come after the activity's end.
std::string lastPack(const std::string& of) { return "activities.lastPack." + of; }

// Mails the reward and returns an empty list, so that the answer to the payment doesn't show goods
// that come by mail.
Value payLate(PlayerData& player, const ActivityRow& row, std::string_view rewardId) {
  Value left = Value::list();
  addReward(left, player, rewardId);
  mailUnclaimed(player, row, left);
  return Value::list();
}

Value paidTimedPacks(PlayerData& player, const std::string& path, const ActivityRow& row, const std::string&) {
  // An empty path means that the activity has no data left for this player, so nothing can be
  // counted and the pack comes from the note made at the end.
  if (path.empty()) {
    const std::string pack = std::as_const(player).secret(lastPack(row.id)).text();
    return payLate(player, row, player.world().config().row<"MazePack">(pack)["Reward"].view());
  }
  player.add(path + "buyTimes", 1);
  // Gives the rewards of the player's model, not those of a pack chosen anew, as the player may by
  // now fulfil the condition of another one.
  return give(player, writeFields(modelOf<NewTimeLimitGiftActivity>(player, row).getRewards()));
}

void beginLimitShop(PlayerData& player, const std::string& path, const ActivityRow& row) {
  // Starts a counter for every pack in the settings, not just for those that the player is offered
  // now, because the player's group can change.
  for (const Value& pack : row.activityConfig["packs"].items()) player.set(path + "bought." + pack.text(), 0);
}

LimitShopActivity::Pack packFor(PlayerData& player, const ActivityRow& row, const std::string& payId) {
  for (const LimitShopActivity::Pack& pack : modelOf<LimitShopActivity>(player, row).getPacks())
    if (pack.row["Pay"].view() == payId) return pack;
  // No offered pack has this payment. The check before a sale still calls left() on the empty
  // pack, so that call must work without a row.
  return {};
}

/// Notes which pack each payment is for. Later the player may belong to another group, for which the same payment buys
/// another pack.
void endLimitShop(PlayerData& player, const std::string&, const ActivityRow& row) {
  // The note's key is the payment's id, since one activity has several packs here. The other kind
  // has one pack per player and uses the activity's id. Reading and writing must use the same key.
  for (const LimitShopActivity::Pack& pack : modelOf<LimitShopActivity>(player, row).getPacks())
    player.secret(lastPack(pack.row["Pay"].text())) = pack.row["Id"];
}

Value paidLimitShop(PlayerData& player, const std::string& path, const ActivityRow& row, const std::string& payId) {
  if (path.empty()) {
    const std::string pack = std::as_const(player).secret(lastPack(payId)).text();
    return payLate(player, row, player.world().config().row<"TimeLimitPurchasePack">(pack)["Reward"].view());
  }
  // While the activity runs, the pack is looked up among the present offers; the counter and the
  // reward both come from this one row.
  const auto pack = packFor(player, row, payId).row;
  player.add(path + "bought." + pack["Id"].text(), 1);
  return give(player, pack["Reward"].text());
}

}  // namespace

namespace kinds {

void timedPacks(Server& server) {
  // The end handler copies the pack's id out of the activity's data, which a late payment can't
  // reach any more.
  server.get<Activities>().add(
      "TIMELIMITEDPACK",
      {.begin = beginTimedPacks,
       .end = [](PlayerData& player, const std::string& path,
                 const ActivityRow& row) { player.secret(lastPack(row.id)) = player.at(path + "mazePackId"); },
       .sells = [](PlayerData& player, const std::string&, const ActivityRow& row,
                   const std::string&) { return !modelOf<NewTimeLimitGiftActivity>(player, row).getTimeOverSta(); },
       .paid = paidTimedPacks});
  server.get<Activities>().add(
      "TIME_LIMIT_PURCHASE", {.begin = beginLimitShop,
                              .end = endLimitShop,
                              .sells = [](PlayerData& player, const std::string&, const ActivityRow& row,
                                          const std::string& payId) { return packFor(player, row, payId).left() > 0; },
                              .paid = paidLimitShop});
}

}  // namespace kinds
}  // namespace qel
