#include "protocol/luckybag.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::luckybag;

void prepare(PlayerData& ann) {
  Value bag = json(R"({"shopType": "LuckyBag", "rewards": [{"type": 2, "code": "IR_Diamond", "amount": 100}],
          "buyTimes": 0, "refreshTimes": 0})");
  bag.set("endTime", ann.world().serverMillis() + 3'600'000);
  ann.set(kBag, bag);
}

const HonestRequests kRequests({{kSwapBag, R"({"shopId": "LuckyBag"})"}}, {.player = prepare});

}  // namespace
}  // namespace qel
