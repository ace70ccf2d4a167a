#include "common/Json.h"
#include "protocol/luckybag.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/luckybag/api.h"
#include "support/Look.h"
#include "support/TestClient.h"

namespace qel {
namespace {

/// Who finds Wexlo in town, with an hour left.
NewPlayer customer() {
  return newPlayer().with("player.level", 20).with([](PlayerData& player) {
    Value bag = parseJson(R"({"shopType": "LuckyBag", "buyTimes": 0, "refreshTimes": 0, "rewards": [
        {"type": 2, "code": "IR_Diamond", "amount": 100}, {"type": 2, "code": "IM_FAll13", "amount": 8},
        {"type": 2, "code": "IM_GoldDraw", "amount": 25}, {"type": 2, "code": "IM_QualityUp", "amount": 100}]})")
                    .value;
    bag.set("endTime", player.world().serverMillis() + 3'600'000);
    player.set(protocol::luckybag::kBag, bag);
  });
}

TEST(LuckyBag, IsSwappedForPrismsAndBoughtOnce) {
  TestClient client{customer()};
  client.open(kLuckyBagView).run(1);
  look(client, "bag-open.png");
  const std::string before = client.text("main.buttons.btn_refresh.left");
  client.tap("main.buttons.btn_refresh").run(0.5);
  look(client, "bag-swap.png");
  client.tap("ok_btn").run(1);
  EXPECT_EQ(client.sent(protocol::luckybag::kSwapBag).size(), 1U);
  EXPECT_NE(client.text("main.buttons.btn_refresh.left"), before);
  look(client, "bag-swapped.png");
}

TEST(LuckyBag, IsAnnouncedToWhoLooksAtTheirHeroesAndShownAsSold) {
  TestClient client{customer()};
  client.open(kStrengthenView).run(1);
  client.player().set(protocol::luckybag::kBag + ".refreshTimes", 1);
  client.run(1);
  EXPECT_EQ(client.viewName(), kLuckBagTipView.name);
  client.tap("main.btn_look").run(1);
  ASSERT_EQ(client.viewName(), kLuckyBagView.name);
  EXPECT_FALSE(client.shows("Sold out"));
  client.player().set(protocol::luckybag::kBag + ".buyTimes", 1);
  client.run(1);
  EXPECT_TRUE(client.shows("Sold out"));
  look(client, "bag-sold.png");
}

TEST(LuckyBag, LeavesWithHim) {
  TestClient client{customer()};
  client.open(kLuckyBagView).run(1);
  client.clock().advance(3'700);
  client.run(3);
  EXPECT_NE(client.viewName(), kLuckyBagView.name);
}

}  // namespace
}  // namespace qel
