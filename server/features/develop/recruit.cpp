// Drawing heroes and equipment, and the boxes for it.
#include "qel/gameplay/develop/model/recruit/Recruit.h"
#include "config/ConfigReader.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

const std::string kDraws = kPlayer + "drawInfo.";

/// {poolId} -> {rewards}
Answer draw(Request request, bool mustBeFree) {
  World& world = request.player.world();
  const Recruit recruit(world);
  const std::string id = request.params["poolId"].text();
  if (recruit.pool(id).has("OfActivity")) return Answer::refuse(kLocked);  // drawn there, on its days
  const bool free = recruit.isFree(id);
  if (mustBeFree && !free) return Answer::refuse(kNoTimesLeft);
  if (const int code = pay(request.player, recruit.price(id))) return Answer::refuse(code);

  const Value pool = recruit.pool(id);
  const std::string counter = pool["Counter"].text(), path = kDraws + "pools." + id + ".";
  const int times = recruit.timesOfDraw(id);
  const bool first = request.player.at(kDraws + "counters." + counter).isNull();
  Value counts = request.player.secret("draws." + counter);
  Value rewards = Value::list();
  for (int i = 0; i < times; ++i) rewards.push(recruit.draw(id, counts, first && i == 0));
  request.player.secret("draws." + counter) = counts;
  request.player.add(kDraws + "counters." + counter, times);
  if (pool["Type"].view() == "DIAMOND") request.player.add(kDraws + "boxTimes", times);
  if (free) {
    request.player.set(path + "freeTime", world.serverMillis());
    request.player.add(path + "freeCount", 1);
  } else {
    request.player.add(kDraws + "daily." + counter, times);
  }
  give(request.player, pool["NormalReward"], times);
  const Value given = give(request.player, rewards);
  const std::int64_t serial = request.player.at(kDraws + "last.serial").integer() + 1;
  request.player.set(kDraws + "last", Value::map({{"serial", serial}, {"poolId", id}, {"rewards", given}}));
  request.player.did({DeedKind::kDraw, static_cast<double>(times), {id, pool["Type"].view()}});
  return rewardsAnswer(given);
}

/// {times}: the box of that many draws.
Answer openBox(Request request) {
  World& world = request.player.world();
  const int times = countOf(request.params["times"]);
  for (const Recruit::Box& box : Recruit(world).boxes()) {
    if (box.times != times) continue;
    if (box.state == RecruitBoxState::kHasReceived) return Answer::refuse(kAlreadyDone);
    if (box.state == RecruitBoxState::kCannotReceive) return Answer::refuse(kConditionMissing);
    request.player.set(kDraws + "boxes." + std::to_string(times), 1);
    return rewardsAnswer(give(request.player, *box.rewards));
  }
  return Answer::refuse(kBadRequest);
}

}  // namespace

void recruit(Server& server) {
  server.handle(kRecruit, [](Request request) { return draw(request, false); });
  server.handle(kFreeRecruit, [](Request request) { return draw(request, true); });
  server.handle(kOpenRecruitBox, openBox);
}

}  // namespace qel::develop
