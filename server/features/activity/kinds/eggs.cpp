/*
 * Lets the player crack a number of free eggs a day and then some for diamonds, with a random
 * factor on each reward. The two counters are written anew each day, also on the first one, so
 * there is no need for a begin function; crack() counts them down.
 */
#include "protocol/develop.h"
#include "qel/gameplay/activity/model/GoldEggActivity.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

/// kClaim cracks the next egg -> {times: the factor of its reward, rewards}.
Answer crack(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const auto& eggs = modelOf<GoldEggActivity>(player, row);
  if (param["doActivityType"].integer() != BaseActivity::kClaim) return Answer::refuse(codes::kBadRequest);
  const bool free = eggs.getFreeLeft() > 0;
  if (!free && eggs.getPayLeft() == 0) return Answer::refuse(codes::kNoTimesLeft);
  // Free eggs go first. A failed payment returns here, before a try is used up.
  if (!free)
    if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), eggs.getCost()}}))
      return Answer::refuse(code);
  // Takes each chance off the roll until it falls below 0. With chances 0.5, 0.3 and 0.2, a roll
  // of 0.6 leaves 0.1 and then -0.2, so the second factor wins. If the roll is never used up, the
  // last factor stays.
  double left = player.world().random().rand();
  int times = 1;
  for (const GoldEggActivity::Chance& chance : eggs.getChances()) {
    times = chance.times;
    if ((left -= chance.chance) < 0) break;
  }
  player.add(path + (free ? "free" : "pay"), -1);
  return Value::map({{"times", times}, {"rewards", give(player, eggs.getReward(), times)}});
}

}  // namespace

namespace kinds {

void eggs(Server& server) {
  server.get<Activities>().add("GOLD_EGG",
                               {.newDay =
                                    [](PlayerData& player, const std::string& path, const ActivityRow& row) {
                                      for (const char* kind : {"free", "pay"})
                                        player.set(path + kind, row.activityConfig[kind]);
                                    },
                                .act = crack});
}

}  // namespace kinds
}  // namespace qel
