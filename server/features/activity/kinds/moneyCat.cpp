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

/// Key in PlayerData::secret: how many diamonds the player has ever staked.
constexpr const char* kStaked = "moneyCat.played";

/// Writes how many diamonds the player may still stake: as many as he has ever bought, which is his VIP exp, without
/// those that he has staked already.
void updateStakeable(PlayerData& player, const std::string& path, const ActivityRow&) {
  const std::int64_t played = std::as_const(player).secret(kStaked).integer();
  const std::int64_t stakeable = std::max<std::int64_t>(player.world().get<Player>().getVipExp() - played, 0);
  if (player.at(path + "trust").integer(-1) != stakeable) player.set(path + "trust", stakeable);
}

void beginMoneyCat(PlayerData& player, const std::string& path, const ActivityRow& row) {
  player.set(path + "paid", Value::map());
  updateStakeable(player, path, row);
}

/// kClaim stakes a heap of diamonds {id: a row of "WealthyCat"} -> {num: how many diamonds the player gets back}. The
/// stake doesn't count as spent diamonds in other features.
Answer play(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  if (param["doActivityType"].integer() != BaseActivity::kClaim) return Answer::refuse(codes::kBadRequest);
  updateStakeable(player, path, row);
  const auto& cat = modelOf<MoneyCatActivity>(player, row);
  const auto heaps = cat.getHeaps();
  const auto heap = std::ranges::find(heaps, param["id"].text(), &MoneyCatActivity::Heap::id);
  if (heap == heaps.end()) return Answer::refuse(codes::kBadRequest);
  switch (cat.whyClosed(*heap)) {
    case MoneyCatActivity::Closed::Done:
      return Answer::refuse(codes::kAlreadyDone);
    case MoneyCatActivity::Closed::LowVipLevel:
      return Answer::refuse(codes::kLocked);
    case MoneyCatActivity::Closed::TooFewBought:
      return Answer::refuse(codes::kConditionMissing);
    case MoneyCatActivity::Closed::No:
      break;
  }
  const std::string diamond(CurrencyIdKind::kDiamond);
  if (const int code = refuseUnpaid(player, {{diamond, heap->cost}})) return Answer::refuse(code);
  const std::int64_t won = heap->outcome(player.world().random().rand());
  player.secret(kStaked) = player.secret(kStaked).integer() + heap->cost;
  player.set(path + "paid." + heap->id, won);
  updateStakeable(player, path, row);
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
                           if (deed.kind == DeedKind::kPay) updateStakeable(player, path, row);
                         },
                     .refresh = updateStakeable,
                     .act = play});
}

}  // namespace kinds
}  // namespace qel
