/*
 * Hands HonestRequests a body for four requests to the till, and prepare, which brings the player
 * into a state that suits them.
 */
#include "protocol/recharge.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::recharge;

void prepare(PlayerData& ann) {
  // 1,000,000,000 ms are about 11.6 days, so card and membership are still running, and a last
  // reward at 0 leaves one to claim.
  const std::int64_t later = ann.world().serverMillis() + 1'000'000'000;
  ann.set("player.mallInfo.monthCards.MC_Welfare",
          Value::map({{"endTimes", later}, {"lastRewardTimes", 0}, {"lastDuration", 30}}));
  ann.set(kPocketMoney, 700);
  ann.set("player.privilegeInfo.member", Value::map({{"endTime", later}, {"rewardTime", 0}}));
}

const HonestRequests kRequests(
    {
        {kOrder, R"({"payId": "Pay_Mall_6"})"},
        {kPayWithPlayMoney, R"({"orderId": "1_1-1"})"},
        {kMonthCardReward, R"({"id": "MC_Welfare"})"},
        {kPrivilegeReward, R"({"type": "member"})"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
