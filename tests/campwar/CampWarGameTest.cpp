// What the player's camp should hold, and which of its seats earn nothing.
#include <gtest/gtest.h>

#include "qel/gameplay/campwar/model/CampWarGame.h"

#include "common/Json.h"
#include "support/TestClient.h"

namespace qel {
namespace {

// Checks how a game names its seats and judges which of them the player's camp keeps or has lost
// touch with. Seats have two numbers: the key used in messages, such as 5000 for (5,0), and the
// place which the getters take, so keys go through placeOf() first. The second test fills the game
// with sync().
TEST(CampWarGame, NamesOfSeatsHaveCoordinates) {
  TestClient player(newPlayer());
  const auto& game = player.client().world().get<CampWarGame>();
  const int place = game.getHall().placeOf(5000);
  EXPECT_EQ(game.getSeatName(place), "Balcony (5,0)");
  EXPECT_EQ(game.getGridNameByPos(place), "Balcony\n(5,0)");
}

TEST(CampWarGame, KnowsWhichSeatsToHoldAndWhichAreCutOff) {
  TestClient player(newPlayer());
  auto& game = player.client().world().get<CampWarGame>();
  // The player's camp, Group_1, owns 6000, 5000 and 3000. Of the two title cells only 3000 is left
  // to hold, since 4000 belongs to Group_2.
  game.sync(parseJson(R"({
    "gbPlayer": {"playerInherit": {"campId": "Group_1"}},
    "mapInfo": {"gbCellInfoMap": {"6000": {"campId": "Group_1"}, "5000": {"campId": "Group_1"},
                                  "4000": {"campId": "Group_2"}, "3000": {"campId": "Group_1"}}},
    "campTitleCells": [3000, 4000]})")
                .value);
  const auto at = [&game](int key) { return game.getHall().placeOf(key); };
  EXPECT_FALSE(game.isCutOff(at(5000)));
  EXPECT_TRUE(game.isCutOff(at(3000))) << "another camp holds the seat between this one and home";
  EXPECT_FALSE(game.isCutOff(at(2000))) << "no camp holds this seat";
  EXPECT_TRUE(game.isToHold(at(3000)));
  EXPECT_FALSE(game.isToHold(at(4000))) << "the camp has lost this seat";
  EXPECT_FALSE(game.isToHold(at(5000)));
}

}  // namespace
}  // namespace qel
