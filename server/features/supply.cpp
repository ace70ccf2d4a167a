// What players missed yesterday is kept for them for a day: a part of it for nothing, the rest for diamonds.
#include "protocol/supply.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/supply/model/QelSupply.h"
#include "server/core/Goods.h"

namespace qel {
namespace {

using namespace protocol::supply;
namespace codes = protocol::develop;

// A secret: the last day on which the player was there.
constexpr const char* kLastDay = "supply.lastDay";

/// How much of a resource the player has missed. With `away` he was absent for a whole day or more, so that all free
/// draws of a day count.
std::int64_t missed(World& world, RowOf<"Supply"> row, bool away) {
  // What the player hasn't unlocked can't be missed; newDay leaves out rows with 0.
  if (!SystemKeeper(world).isUnlock(row["Unlock"].view())) return 0;
  const Recruit recruit(world);
  const std::string_view pool = row["FreeDraws"].view();
  // Without a draw pool the loss is recovery that the bag couldn't take in. With one it is free
  // draws: those left over, or a full day's number after an absence.
  const std::int64_t lost = pool.empty() ? world.get<Bag>().lostRecovery(row["Resource"].view())
                            : away       ? recruit.freeDrawsADay(pool)
                                         : recruit.freeDrawsLeft(pool);
  return std::min(lost, row["Most"].integer());
}

// `all` must not be 0, because the share is divided by it. The price is rounded up to whole
// diamonds.
Value stage(std::int64_t amount, std::int64_t all, double price) {
  return Value::map({{"amount", amount},
                     {"percent", std::lround(100.0 * static_cast<double>(amount) / static_cast<double>(all))},
                     {"diamondCost", static_cast<std::int64_t>(std::ceil(price))},
                     {"stageStatus", static_cast<int>(StageStatus::kUnreceived)}});
}

void newDay(PlayerData& player) {
  ConfigReader& config = player.world().config();
  const std::int64_t today = player.world().get<TimeUtil>().today();
  // Stores today and gets the earlier day in one step. A player without a stored day gets today, a
  // difference of 0, and so doesn't count as away. From day 10 to 11 the difference is 1, still
  // not away; from 10 to 12 it is 2, which is.
  const std::int64_t before = std::exchange(player.secret(kLastDay), today).integer(today);
  Value resources = Value::map();
  for (const std::string& id : config.getKeysOfTable("Supply")) {
    const auto row = config.row<"Supply">(id);
    const std::int64_t all = missed(player.world(), row, today - before > 1);
    if (all == 0) continue;
    // Rounded up in the player's favour: of 5 missed at a share of 0.3, 2 are free and 3 are for
    // sale. At a worth of 2.5 those cost 7.5, so 8 diamonds.
    const auto free = static_cast<std::int64_t>(std::ceil(static_cast<double>(all) * row["Free"].number()));
    const double worth = config.row<"Item">(row["Resource"].view())["Value"].number();
    Value stages = Value::map({{"1", stage(free, all, 0)}});
    if (all > free) stages.set("2", stage(all - free, all, static_cast<double>(all - free) * worth));
    resources.set(id, Value::map({{"resource", row["Resource"]}, {"stages", stages}}));
  }
  // Writes nothing if there is neither a new offer nor an old one. An old one is replaced below
  // even by an empty offer, which ends it.
  if (resources.empty() && player.at(kRecoverInfo).isNull()) return;
  player.set(kRecoverInfo, Value::map({{"isOpen", resources.empty() ? 0 : 1}, {"resources", resources}}));
}

AnswerTo<Taken> take(PlayerData& player, const Share& asked) {
  const QelSupply supply(player.world());
  if (!supply.getIsOpen()) return codes::kLocked;
  const auto list = supply.getSupplyList();
  const auto entry = std::ranges::find(list, asked.positionId, &SupplyEntry::id);
  const RecoverStage* next = entry == list.end() ? nullptr : entry->next();
  // Only the stage that is next for this entry can be taken, so a repeated request for a received
  // stage is refused.
  if (!next || next->stageId != asked.stageId) return GS_BAD_REQUEST;
  const auto& bag = player.world().get<Bag>();
  // Comes before the stage is marked as received, so that a full bag doesn't use it up. Reaching
  // the limit exactly is allowed.
  if (bag.count(entry->resource) + next->amount > bag.holdingLimit(entry->resource)) return codes::kFull;
  player.set(kRecoverInfo + ".resources." + entry->id + ".stages." + next->stageId + ".stageStatus",
             static_cast<int>(StageStatus::kReceived));
  // Read again after the write above, so that the stage just taken no longer counts. The offer
  // closes once no entry has a next stage.
  const auto left = supply.getSupplyList();
  if (std::ranges::none_of(left, [](const SupplyEntry& each) { return each.next() != nullptr; }))
    player.set(kRecoverInfo + ".isOpen", 0);
  return trade(player, {{std::string(CurrencyIdKind::kDiamond), next->diamondCost}},
               Amounts{{entry->resource, next->amount}});
}

}  // namespace

namespace features {
void supply(Server& server) {
  server.onNewDay(newDay);
  server.handle(kGetSupplyReward, take);
}
}  // namespace features
}  // namespace qel
