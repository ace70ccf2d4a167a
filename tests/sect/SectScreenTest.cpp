/*
 * Drives the sect screen through a TestClient: the tests tap as a player would, let time run so
 * that the screen can follow, and compare the shown texts with each other and with the stored
 * develop data. The last test asks SectSystem directly, without opening the screen.
 */
#include <gtest/gtest.h>

#include "protocol/develop.h"
#include "qel/gameplay/develop/SectSystem.h"
#include "qel/gameplay/sect/api.h"
#include "support/TestClient.h"

namespace qel {
namespace {

using namespace protocol::develop;

NewPlayer playerWithStones() {
  return newPlayer()
      .with("player.level", 60)
      .withItem("IR_Stone", 5000)
      .withItem("IR_Gold", 900'000)
      .withItem("IR_Diamond", 50);
}

TEST(SectScreen, RaisesTheCatalogAndThenItsPostures) {
  TestClient client(playerWithStones());
  // Reads the player's data afresh at each call, so one lambda serves before and after a tap.
  const auto stored = [&](const char* field) {
    return client.player().at(kDevelop + "sectInfo.sects.Sect_2." + field);
  };
  client.open(kSectListView, {"Sect_2"}).run(1);
  client.tap("pose1").run(0.5);
  EXPECT_TRUE(client.shows("It stands on page 1 of the Pose Book."));

  client.tap("book").run(0.3).tap("Read on").run(1.5);
  EXPECT_EQ(stored("catalog.level").integer(), 1);
  // The player pays to end the cool-down.
  client.tap("Go on now").tap("PriceYes").run(1.5);
  EXPECT_EQ(client.text("card.why"), "Then you wait 1 h");
  client.tap("Read on").run(1.5);
  EXPECT_EQ(stored("catalog.level").integer(), 2);
  // Ending the wait of one hour cost 3 of the 50 diamonds.
  EXPECT_EQ(client.player().world().get<Bag>().count("IR_Diamond"), 47);

  // With the catalog at level 2 the gain is 8 * 1.04 = 8.32, shown as 8.
  client.tap("pose1").run(0.5);
  EXPECT_EQ(client.text("card.gains.gain.then"), "+8") << "8, and 4 % more by the catalog, rounded down";
  // The forecast has to be read before the tap, since practising turns it into the present value.
  const std::string expected = client.text("strength.then");
  client.tap("Practise").run(1.5);
  EXPECT_EQ(client.text("strength.now"), expected);
  EXPECT_EQ(stored("postures.Sect_2_P1.level").integer(), 1);
  EXPECT_EQ(client.text("card.gains.gain.now"), "+8");
  client.tap("pose3").run(0.5);
  EXPECT_TRUE(client.shows("It stands on page 4 of the Pose Book."));
}

TEST(SectScreen, ShowsTheNextNumberOnlyAboveTheTapThatGivesIt) {
  const std::string school = kDevelop + "sectInfo.sects.Sect_2.";
  TestClient client(playerWithStones().with(school + "catalog.level", 2).with(school + "postures.Sect_2_P1.level", 5));
  client.open(kSectListView, {"Sect_2"}).run(1).tap("pose1").run(0.5);
  const std::string now = client.text("card.gains.gain.now");
  EXPECT_FALSE(client.shows("card.gains.gain.then"));
  // At posture level 5 this tap leaves the present gain alone and brings up the next number.
  client.tap("Perfect it").run(1.5);
  EXPECT_EQ(client.text("card.gains.gain.now"), now);
  EXPECT_TRUE(client.shows("card.gains.gain.then"));
}

// Both players have level 60, so the items alone make the difference.
TEST(SectScreen, HasARedPointOnlyForPlayersWhoCanPay) {
  TestClient poor(newPlayer().with("player.level", 60));
  EXPECT_FALSE(poor.client().get<SectSystem>().hasRedPoint());
  TestClient rich(playerWithStones());
  EXPECT_TRUE(rich.client().get<SectSystem>().hasRedPoint());
}

}  // namespace
}  // namespace qel
