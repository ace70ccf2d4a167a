// Drawing heroes and equipment, and the boxes that many draws open.
#include "qel/gameplay/develop/model/recruit/Recruit.h"

#include "config/ConfigReader.h"
#include "legs/ResetRow.h"
#include "server/core/Lived.h"
#include "server/core/Mail.h"
#include "server/core/Timing.h"
#include "server/features/develop/Develop.h"
#include "server/features/develop/Draws.h"

namespace qel::develop {
namespace {

const std::string kDraws = kPlayer + "drawInfo.";
/// Secrets, one for each counter: the draws since a hero of each rarity came.
const std::string kCounts = "draws.";
/// Secrets, one for each pool with a free draw every few days: when it was drawn, in server seconds, as
/// markLived() stores them.
const std::string kFreeDraws = "freeDraws.";

Answer draw(PlayerData& player, const OneDraw& asked, bool mustBeFree) {
  const Recruit recruit(player.world());
  const std::string& id = asked.poolId;
  // An activity has its own request for its pools.
  if (recruit.pool(id).has("OfActivity")) return Answer::refuse(kLocked);
  const bool free = recruit.isFree(id);
  if (mustBeFree && !free) return Answer::refuse(kNoTimesLeft);
  const Amounts costs = recruit.price(id, asked.savesCoupons.value_or(false)).costs;
  Answer answer = payAndDraw(player, id, asked.savesCoupons.value_or(false));
  if (answer.resCode != GS_SUCCESS) return answer;
  if (free) {
    const std::int64_t now = player.world().serverMillis();
    if (recruit.pool(id).has("FreeReset")) markLived(player.secret(kFreeDraws + id), now / 1000);
    player.set(kDraws + "pools." + id + ".freeTime", now);
    player.add(kDraws + "pools." + id + ".freeCount", 1);
  } else if (costs.back().id == recruit.pool(id)["Currency"].view()) {
    // Only draws that the pool's own currency pays for have a daily limit.
    player.add(kDraws + "daily." + recruit.pool(id)["Counter"].text(), recruit.timesOfDraw(id));
  }
  return answer;
}

/// Corrects when the free draws were last used, in case the server's date was wrong then or is wrong now. So a draw on
/// a future date doesn't block the next one until then, and turning the date back gives no draw twice.
void correctFreeTimes(PlayerData& player) {
  World& world = player.world();
  for (const std::string& key : player.secretKeys(kFreeDraws)) {
    const std::string id = key.substr(kFreeDraws.size());
    const std::string rule = Recruit(world).pool(id)["FreeReset"].text();
    const std::int64_t wait = world.config().row<ResetRow>(rule).resetSystem["cd"].integer();
    player.set(kDraws + "pools." + id + ".freeTime",
               1000 * livedUpTo(std::as_const(player).secret(key), world.serverMillis() / 1000, wait));
  }
}

/// Gives the rewards in the box for so many draws.
AnswerTo<Given> openBox(PlayerData& player, const DrawBox& asked) {
  for (const Recruit::Box& box : Recruit(player.world()).boxes()) {
    if (box.times != asked.times) continue;
    if (box.state == RecruitBoxState::kHasReceived) return kAlreadyDone;
    if (box.state == RecruitBoxState::kCannotReceive) return kConditionMissing;
    player.set(kDraws + "boxes." + std::to_string(box.times), 1);
    return Given{give(player, *box.rewards)};
  }
  return kBadRequest;
}

/// Ends a week: the rewards of open boxes go out by mail, and the draws for boxes count from 0 again.
void endWeek(PlayerData& player) {
  const Value left = untakenRewards(Recruit(player.world()).boxes());
  if (!left.empty()) sendMail(player, "Mail_Casting_Left", {}, left);
  player.set(kDraws + "boxTimes", 0);
  player.remove(kDraws + "boxes");
}

}  // namespace

Value drawFrom(PlayerData& player, const std::string& poolId) {
  const Recruit recruit(player.world());
  const Value pool = recruit.pool(poolId);
  const std::string counter = pool["Counter"].text();
  const int times = recruit.timesOfDraw(poolId);
  const bool first = player.at(kDraws + "counters." + counter).isNull();
  Value counts = player.secret(kCounts + counter);
  give(player, pool["NormalReward"], times);
  Value given = Value::list();
  for (int i = 0; i < times; ++i) {
    const Value came = give(player, Value::list({recruit.draw(poolId, counts, first && i == 0)}));
    for (const Value& one : came.items()) given.push(one);
  }
  player.secret(kCounts + counter) = counts;
  // The client gets the counts, too, to show how many draws are left until a guaranteed hero.
  if (!counts.empty()) player.set(kDraws + "waited." + counter, counts);
  player.add(kDraws + "counters." + counter, times);
  if (pool["Type"].view() == "DIAMOND") player.add(kDraws + "boxTimes", times);
  // The deed also names the heroes who came.
  std::vector<std::string_view> with{poolId, pool["Type"].view()};
  for (const Value& one : given.items())
    if (one["type"].integer() == static_cast<int>(RewardType::kHero)) with.push_back(one["code"].view());
  player.did({DeedKind::kDraw, static_cast<double>(times), with});
  return given;
}

Answer payAndDraw(PlayerData& player, const std::string& poolId, bool savesCoupons) {
  if (const int code = pay(player, Recruit(player.world()).price(poolId, savesCoupons))) return Answer::refuse(code);
  const Value given = drawFrom(player, poolId);
  const std::int64_t serial = player.at(kDraws + "last.serial").integer() + 1;
  player.set(kDraws + "last", Value::map({{"serial", serial}, {"poolId", poolId}, {"rewards", given}}));
  return AnswerTo<Given>(Given{given});
}

Value untakenRewards(const std::vector<Recruit::Box>& boxes) {
  Value left = Value::list();
  for (const Recruit::Box& box : boxes)
    if (box.state == RecruitBoxState::kCanReceive)
      for (const Value& entry : box.rewards->items()) left.push(entry);
  return left;
}

void recruit(Server& server) {
  server.handle(kRecruit, [](PlayerData& player, const OneDraw& asked) { return draw(player, asked, false); });
  server.handle(kFreeRecruit, [](PlayerData& player, const OneDraw& asked) { return draw(player, asked, true); });
  server.handle(kOpenRecruitBox, openBox);
  resetBy(server, "DrawCard_DiamondTimes", endWeek);
  server.onLogin(correctFreeTimes);
  // Clients show how many draws are left until a guaranteed hero. Earlier versions didn't put these counts into the
  // player's data, so they are written at each login.
  server.onLogin([](PlayerData& player) {
    for (const std::string& key : player.secretKeys(kCounts))
      if (const Value counts = std::as_const(player).secret(key); !counts.empty())
        player.set(kDraws + "waited." + key.substr(kCounts.size()), counts);
  });
}

}  // namespace qel::develop
