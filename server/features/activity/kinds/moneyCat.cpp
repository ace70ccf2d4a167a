#include <algorithm>

#include "protocol/develop.h"
#include "qel/gameplay/activity/model/MoneyCatActivity.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/Player.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

/// The player's secret with the number of bought diamonds that were ever staked.
constexpr const char* kPlayed = "moneyCat.played";

/// Tells how many bought diamonds the player has yet to stake. VIP exp counts all that were ever bought.
void tellTrust(PlayerData& player, const std::string& path, const ActivityRow&) {
  const std::int64_t played = std::as_const(player).secret(kPlayed).integer();
  const std::int64_t trust = std::max<std::int64_t>(player.world().get<Player>().getVipExp() - played, 0);
  if (player.at(path + "trust").integer(-1) != trust) player.set(path + "trust", trust);
}

void beginMoneyCat(PlayerData& player, const std::string& path, const ActivityRow& row) {
  player.set(path + "paid", Value::map());
  tellTrust(player, path, row);
}

/// kClaim {id: a row of "WealthyCat"} -> {num: diamonds won, with the stake}. The stake doesn't count as spent.
Answer play(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  if (param["doActivityType"].integer() != BaseActivity::kClaim) return Answer::refuse(codes::kBadRequest);
  tellTrust(player, path, row);
  const auto& cat = modelOf<MoneyCatActivity>(player, row);
  const auto heaps = cat.getHeaps();
  const auto heap = std::ranges::find(heaps, param["id"].text(), &MoneyCatActivity::Heap::id);
  if (heap == heaps.end()) return Answer::refuse(codes::kBadRequest);
  switch (cat.whyClosed(*heap)) {
    case MoneyCatActivity::Closed::Done:
      return Answer::refuse(codes::kAlreadyDone);
    case MoneyCatActivity::Closed::Patron:
      return Answer::refuse(codes::kLocked);
    case MoneyCatActivity::Closed::Trust:
      return Answer::refuse(codes::kConditionMissing);
    case MoneyCatActivity::Closed::No:
      break;
  }
  const std::string diamond(CurrencyIdKind::kDiamond);
  if (const int code = refuseUnpaid(player, {{diamond, heap->cost}})) return Answer::refuse(code);
  const std::int64_t won = heap->outcome(player.world().random().rand());
  player.secret(kPlayed) = player.secret(kPlayed).integer() + heap->cost;
  player.set(path + "paid." + heap->id, won);
  tellTrust(player, path, row);
  give(player, Amounts{{diamond, won - heap->cost}});
  return Value::map({{"num", won}});
}

}  // namespace

namespace kinds {

void moneyCat(Server& server) {
  server.get<Activities>().add(
      "WEALTHYCAT", {.begin = beginMoneyCat,
                     .deed =
                         [](PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed) {
                           if (deed.kind == DeedKind::kPay) tellTrust(player, path, row);
                         },
                     .look = tellTrust,
                     .act = play});
}

}  // namespace kinds
}  // namespace qel
