// The activity DIAMONDBOWL: diamonds in the bowl belong to the player, whenever he takes them.
#include <gtest/gtest.h>

#include "protocol/activity.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/activity/model/DiamondBowlActivity.h"
#include "server/TestServer.h"
#include "server/features/activity/Activities.h"

namespace qel {
namespace {

// Drives the bowl on a test server through one whole run and checks what it pays: a tenth of the
// diamonds spent since it was last emptied. The constructor brings the player to a day on which
// the bowl exists, then each test spends, lets days pass and empties it by request. Time moves
// only through passDays, which also makes the server open and close activities. What is left when
// the bowl closes arrives by letter.
class DiamondBowl : public TestServer {
 protected:
  static constexpr const char* kBowl = "Act_Bowl";
  DiamondBowl() {
    change(kAnn, [](PlayerData& data) {
      data.set("player.level", 30);
      // The LL keeps the product in 64 bits, as 100 days are 8,640,000,000 ms, too many for a
      // 32-bit int.
      data.set("player.createTime", data.world().serverMillis() - 100LL * 86'400'000);
    });
    // Stops at the first day with a bowl. After 60 days without one it gives up, so a test must
    // check bowl() for null.
    for (int day = 0; day < 60 && !bowl(); ++day) passDays(1);
    grant("IR_Diamond", 5000);
  }
  const DiamondBowlActivity* bowl() {
    return dynamic_cast<const DiamondBowlActivity*>(world().get<ActivityList>().getActivityById(kBowl));
  }
  void passDays(int days) {
    clock.advance(days * 86'400.0);
    change(kAnn, [this](PlayerData& data) { server->game().get<Activities>().openAndClose(data); });
  }
  void spendDiamonds(std::int64_t amount) {
    change(kAnn, [amount](PlayerData& data) { EXPECT_EQ(spend(data, {{"IR_Diamond", amount}}), 0); });
  }
  // Returns what the request added to the diamonds held, so a refused request gives 0.
  std::int64_t empty() {
    const Value params = Value::map({{"activityId", kBowl}, {"param", Value::map({{"doActivityType", 102}})}});
    const std::int64_t before = held("IR_Diamond");
    ask(protocol::activity::kDoActivity, params);
    return held("IR_Diamond") - before;
  }
};

TEST_F(DiamondBowl, FillsAgainAfterItWasEmptied) {
  ASSERT_NE(bowl(), nullptr);
  spendDiamonds(100);
  EXPECT_EQ(empty(), 0) << "it is still closed";
  for (int day = 0; day < 7 && bowl()->getDaysToOpen(); ++day) passDays(1);
  EXPECT_EQ(empty(), 10);
  EXPECT_EQ(empty(), 0) << "once";
  spendDiamonds(50);
  EXPECT_EQ(empty(), 5) << "the diamonds since the bowl was emptied";
  spendDiamonds(200);
  // Read before the days pass, so that a higher number afterwards proves that closing sent a
  // letter.
  const std::int64_t letters = player().secret("mails.last").integer();
  passDays(7);
  ASSERT_EQ(bowl(), nullptr);
  EXPECT_GT(player().secret("mails.last").integer(), letters);
  // A tenth of the 200 spent since the last emptying is 20.
  EXPECT_NE(writeJson(player().secret("mails")).find(R"("code":"IR_Diamond","amount":20,)"), std::string::npos)
      << writeJson(player().secret("mails"));
}

}  // namespace
}  // namespace qel
