/*
 * Turns payments into red pocket items for the activity kind "REDPOCKETCHARGE". A payment deed
 * raises the sum at `paid`, the sum decides how many items are due, and the handler gives what
 * exceeds the number at `sent`. The new-day handler sets both to 0 together, so that thresholds
 * can be reached afresh.
 */
#include <algorithm>

#include "qel/gameplay/activity/model/PayRedPocketActivity.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"

namespace qel {
namespace {

/// Gives the player the red pockets for what he has paid today, without those that he has got already.
void paidEnvelopes(PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed) {
  if (deed.kind != DeedKind::kPay) return;
  const auto& envelopes = modelOf<PayRedPocketActivity>(player, row);
  const double sum = player.add(path + "paid", deed.times);
  std::int64_t due = 0;
  // The largest number reached counts; numbers are not added up. If 10 brings 1 and 50 brings 3, a
  // sum of 60 makes 3 due, and with 1 already sent 2 more are given.
  for (const auto& [money, number] : envelopes.getChargeNumberMap().members())
    if (sum >= Value(money).number()) due = std::max(due, number.integer());
  due = std::min<std::int64_t>(due, envelopes.getOneRedPocketMaxTimes());
  const std::int64_t more = due - player.at(path + "sent").integer();
  if (more <= 0) return;
  const Value arrived = give(player, Value::list({rewardEntry(envelopes.getRedPocketItemId(), more)}));
  player.set(path + "sent", due);
  if (deed.rewards) append(*deed.rewards, arrived);
}

}  // namespace

namespace kinds {

void envelopes(Server& server) {
  server.get<Activities>().add("REDPOCKETCHARGE",
                               {.newDay =
                                    [](PlayerData& player, const std::string& path, const ActivityRow&) {
                                      for (const char* sum : {"paid", "sent"}) player.set(path + sum, 0);
                                    },
                                .deed = paidEnvelopes});
}

}  // namespace kinds
}  // namespace qel
