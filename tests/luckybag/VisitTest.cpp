// Wexlo's bag on his later visits, when the server still has the data of earlier ones.
#include <gtest/gtest.h>

#include "protocol/luckybag.h"
#include "server/TestServer.h"
#include "server/core/PlayerRecord.h"
#include "server/features/recharge/Till.h"
#include "support/Calendar.h"

namespace qel {
namespace {

// Works on the server without a client, through the clock, requests and player data of the
// fixture.
class LuckyBagVisit : public TestServer {};

// An order makes the server look at the stored bag again, and it must then do exactly one of two
// things: put a new bag there or tell the player that the old one is gone.
TEST_F(LuckyBagVisit, ThePlayerIsToldOfAnOldBagsEndOnlyWithoutANewOne) {
  using protocol::luckybag::kBag;
  // Both outcomes have to occur within the seventy days, or the comparison would have tested one
  // of them alone.
  bool came = false, left = false;
  for (int day = 0; day < 70; ++day) {
    clock.advance(86'400);
    change(kAnn, [&](PlayerData& data) {
      data.set("player.level", 30);
      data.set("player.createTime", data.world().serverMillis() - 100LL * 86'400'000);
      // The old bag ended a second ago and was bought once, so a buyTimes of 0 further down can
      // come just from a new bag.
      data.set(kBag, Value::map({{"shopType", "LuckyBag"},
                                 {"endTime", data.world().serverMillis() - 1000},
                                 {"rewards", Value::list()},
                                 {"buyTimes", 1},
                                 {"refreshTimes", 2}}));
      server->game().get<Till>().order(data, "Pay_LuckyBag_30");
      const bool told = !dynamic_cast<PlayerRecord&>(data).pushes().empty(), here = !data.at(kBag).isNull();
      EXPECT_NE(told, here) << "day " << day;
      if (here) EXPECT_EQ(data.at(kBag + ".buyTimes").integer(), 0);
      // On a day with a visit, the bag is removed and ordered again, so that twenty random sets of
      // goods are looked at instead of one.
      for (int bag = 0; here && bag < 20; ++bag) {
        for (const Value& thing : data.at(kBag + ".rewards").items())
          EXPECT_TRUE(thing["code"].view() != "IM_Refine" && thing["code"].view() != "IM_Potential")
              << "nobody can use that at level 30";
        data.remove(kBag);
        server->game().get<Till>().order(data, "Pay_LuckyBag_30");
      }
      (here ? came : left) = true;
    });
  }
  EXPECT_TRUE(came && left);
}

// Sets the date eight weeks ahead and back again, and expects the bag that was bought before to
// return with its count.
TEST_F(LuckyBagVisit, ABagThatAWrongDateHasShownIsGoneWithIt) {
  using protocol::luckybag::kBag;
  ask(kRequestPlayerInfo);
  change(kAnn, [](PlayerData& data) {
    data.set("player.level", 30);
    data.set("player.createTime", data.world().serverMillis() - 100LL * 86'400'000);
  });
  // Goes on day by day until a bag appears, at most seventy times. The assertion below tells the
  // two endings apart.
  for (int day = 0; day < 70 && player().at(kBag).isNull(); ++day) {
    clock.advance(86'400);
    ask(kRequestPlayerInfo);
  }
  ASSERT_FALSE(player().at(kBag).isNull());
  change(kAnn, [](PlayerData& data) { data.set(kBag + ".buyTimes", 1); });
  constexpr double kNextVisit = 8 * 7;
  // Eight weeks ahead another bag is there, not yet bought. Back at the first date the old one
  // counts as bought once. The default of -1 keeps a missing bag from passing as an unbought one.
  for (const auto& [days, bought] : {std::pair(kNextVisit, 0), {-kNextVisit, 1}}) {
    shiftDate(clock, days * 86'400);
    ask(kRequestPlayerInfo);
    EXPECT_EQ(player().at(kBag + ".buyTimes").integer(-1), bought) << "after " << days << " days";
  }
  clock.advance(4 * 86'400);
  ask(kRequestPlayerInfo);
  EXPECT_TRUE(player().at(kBag).isNull()) << "he leaves in time";
}

}  // namespace
}  // namespace qel
