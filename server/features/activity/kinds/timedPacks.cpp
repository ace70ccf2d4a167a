#include "config/ConfigReader.h"
#include "qel/gameplay/activity/model/NewTimeLimitGiftActivity.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"

namespace qel {
namespace {

/// The pack of whoever is as far as this player.
RowOf<"MazePack"> packOf(PlayerData& player, const ActivityRow& row) {
  for (const Value& id : row.activityConfig["packs"].items()) {
    const auto pack = player.world().config().requireRow<"MazePack">(id.view());
    if (SystemKeeper(player.world()).isConditionReached(pack["Condition"])) return pack;
  }
  return {};
}

/// It stays the same until the end, whatever level the player reaches.
void beginTimedPacks(PlayerData& player, const std::string& path, const ActivityRow& row) {
  const auto pack = packOf(player, row);
  const Value& content = rewardContent(player.world(), pack["Reward"].view());
  Value rewards = Value::map();
  for (std::size_t i = 0; i < content.size(); ++i) rewards.set(std::to_string(i), content.at(i));
  player.set(path + "rewards", rewards);
  player.set(path + "mazePackId", pack["Id"].text());
  player.set(path + "maxTimes", pack["Times"].integer());
  player.set(path + "buyTimes", 0);
  player.set(path + "closeTs", player.at(path + "timeStamp.finishTs"));
}

/// Which pack it was, for who pays when it is over.
std::string lastPack(const ActivityRow& row) { return "activities.lastPack." + row.id; }

Value paidTimedPacks(PlayerData& player, const std::string& path, const ActivityRow& row, const std::string&) {
  if (path.empty()) {
    Value left = Value::list();
    const std::string pack = std::as_const(player).secret(lastPack(row)).text();
    addReward(left, player, player.world().config().row<"MazePack">(pack)["Reward"].view());
    postLeft(player, row, left);
    return Value::list();
  }
  player.add(path + "buyTimes", 1);
  return give(player, writeFields(modelOf<NewTimeLimitGiftActivity>(player, row).getRewards()));
}

}  // namespace

namespace kinds {

void timedPacks(Server& server) {
  server.get<Activities>().add(
      "TIMELIMITEDPACK",
      {.begin = beginTimedPacks,
       .end = [](PlayerData& player, const std::string& path,
                 const ActivityRow& row) { player.secret(lastPack(row)) = player.at(path + "mazePackId"); },
       .sells = [](PlayerData& player, const std::string&, const ActivityRow& row,
                   const std::string&) { return !modelOf<NewTimeLimitGiftActivity>(player, row).getTimeOverSta(); },
       .paid = paidTimedPacks});
}

}  // namespace kinds
}  // namespace qel
