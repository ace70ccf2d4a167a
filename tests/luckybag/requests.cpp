/*
 * Gives the request tests one well-formed swap of the bag, together with a player who has a bag to
 * swap.
 */
#include "protocol/luckybag.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::luckybag;

void prepare(PlayerData& ann) {
  Value bag = json(R"({"shopType": "LuckyBag", "buyTimes": 0, "refreshTimes": 0, "rewards": [
          {"type": 2, "code": "IR_Diamond", "amount": 100}, {"type": 2, "code": "IM_FAll14", "amount": 4},
          {"type": 2, "code": "IM_GoldDraw", "amount": 25}, {"type": 2, "code": "IM_RichStone", "amount": 7},
          {"type": 2, "code": "IR_Gold", "amount": 250000}, {"type": 2, "code": "IM_Power60", "amount": 5}]})");
  // Reckoned from the player's clock, because a fixed end would sooner or later lie in the past
  // and the swap would be refused.
  bag.set("endTime", ann.world().serverMillis() + 3'600'000);
  ann.set(kBag, bag);
}

const HonestRequests kRequests({{kSwapBag, R"({"shopId": "LuckyBag"})"}}, {.player = prepare});

}  // namespace
}  // namespace qel
