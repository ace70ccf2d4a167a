// Rewards that were missed yesterday can be claimed for a day.
#include <gtest/gtest.h>

#include "protocol/develop.h"
#include "protocol/supply.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/supply/api.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

// Each test builds its own Game, so claims and clock changes do not carry over. The tests work
// from two sides: taps go through the view as a player would, while take() asks the server
// directly and shows that the server itself refuses what the view would not offer.
struct Game : TestClient {
  Game()
      : TestClient(newPlayer().with("player.level", 20).with(wonUpTo("M01P08")).with([](PlayerData& player) {
          // The player's stamina is full.
          player.set("player.bag.IR_Power.count", 199);
        })) {}
  std::int64_t held(std::string_view id) { return player().world().get<Bag>().count(id); }
  // Returns the server's resCode, where 0 means granted. Stage "1" is the free share of a position
  // and stage "2" the rest, which costs diamonds.
  int take(const char* position, const char* stage) {
    const Value params = Value::map({{"positionId", position}, {"stageId", stage}});
    return server().request(client().roleId(), protocol::supply::kGetSupplyReward, params)["resCode"].asInt();
  }
  // The clock moves by 86400 seconds, one full day, and the run after it lets the game act on the
  // new date before a test goes on.
  void passDay() {
    clock().advance(86400);
    run(1);
    markHouseOfMonthSeen();
  }
};

TEST(Supply, OffersMissedResourcesPartlyForFree) {
  Game game;
  game.open(kHomeView).run(1);
  EXPECT_FALSE(game.shows("Kept")) << "nobody has missed anything yet";
  EXPECT_EQ(game.take("Power", "1"), codes::kLocked);
  game.passDay();
  game.open(kHomeView).wait(kQelSupplyView.name).run(1);
  game.savePictureIfWanted("supply.png");

  // Read after the day has passed, so the differences below come from the claims alone.
  const std::int64_t stamina = game.held("IR_Power"), diamonds = game.held("IR_Diamond");
  EXPECT_EQ(game.take("Power", "2"), codes::kBadRequest) << "the free share comes first";
  // The place is kept before the tap because the button is gone afterwards, and a later tap must
  // hit the same spot without looking it up.
  const Vec2 gift = game.hand().find("main.list.Power.btn_get")->worldBounds().center();
  EXPECT_EQ(game.text("main.list.Power.icon"), "30");
  game.tap("main.list.Power.btn_get").wait("Pep: +30").run(1);
  EXPECT_EQ(game.held("IR_Power"), stamina + 30);
  EXPECT_EQ(game.held("IR_Diamond"), diamonds);
  EXPECT_EQ(game.take("Power", "1"), codes::kBadRequest) << "once";
  game.savePictureIfWanted("supply-rest.png");
  game.hand().tap(gift);
  game.run(1);
  EXPECT_EQ(game.held("IR_Diamond"), diamonds) << "nothing is for sale where the gift was";
  // The rest is bought only after a "Yes". It brings 90 more stamina for 30 diamonds, so with the
  // free 30 the total is 120.
  game.tap("main.list.Power.btn_rest").tap("Yes").wait("getRewardView").run(1).tap("Lovely").run(1);
  EXPECT_EQ(game.held("IR_Power"), stamina + 120);
  EXPECT_EQ(game.held("IR_Diamond"), diamonds - 30);
  EXPECT_EQ(game.take("Power", "2"), codes::kBadRequest);

  // Both shares of the other two positions are taken as well, since the view closes only when no
  // row has anything left.
  for (const char* position : {"SkillPoint", "GoldDraws"}) {
    const std::string row = "main.list." + std::string(position);
    game.tap(row + ".btn_get").run(1).tap(row + ".btn_rest").tap("Yes");
    game.wait("getRewardView").run(1).tap("Lovely").run(1);
  }
  game.run(1);
  EXPECT_FALSE(game.shows(kQelSupplyView.name)) << "nothing is left, so it goes";
  EXPECT_EQ(game.viewName(), kHomeView.name);
}

TEST(Supply, AsksOnceADayAndKeepsNothingForTheNext) {
  Game game;
  game.open(kHomeView).run(1);
  game.passDay();
  game.open(kHomeView).wait(kQelSupplyView.name).run(1).tap("main.btn_close").run(1);
  // Home is left and entered again, which would bring the view back if closing it did not count as
  // seen.
  game.open("bagView").open(kHomeView).run(2);
  EXPECT_EQ(game.viewName(), kHomeView.name) << "it was seen";
  const std::int64_t draws = game.held("IM_GoldDraw");
  EXPECT_EQ(game.take("GoldDraws", "1"), 0);
  game.passDay();
  // Only the free share was taken the day before. Its paid rest has lapsed, and stage "2" of the
  // new day is refused until the new stage "1" is taken. Two free shares of 2 draws make the 4
  // below.
  EXPECT_EQ(game.take("GoldDraws", "2"), codes::kBadRequest) << "that was yesterday's";
  EXPECT_EQ(game.take("GoldDraws", "1"), 0);
  EXPECT_EQ(game.held("IM_GoldDraw"), draws + 4);
}

TEST(Supply, GivesAllFreeSharesAtOneTapAndNothingElse) {
  Game game;
  game.open(kHomeView).run(1);
  game.passDay();
  game.open(kHomeView).wait(kQelSupplyView.name).run(1);
  const std::int64_t diamonds = game.held("IR_Diamond"), stamina = game.held("IR_Power");
  const Vec2 all = game.hand().require("main.btn_all").worldBounds().center();
  // The taps go to a fixed point, so the second and third land wherever the button was. They must
  // not buy anything, which the unchanged diamonds confirm.
  for (int tap = 0; tap < 3; ++tap) game.hand().tap(all), game.run(1);
  EXPECT_FALSE(game.shows(": +")) << "no tips that would come over the next screens";
  EXPECT_EQ(game.held("IR_Power"), stamina + 30);
  for (const char* position : {"Power", "SkillPoint", "GoldDraws"})
    EXPECT_TRUE(game.shows("main.list." + std::string(position) + ".btn_rest")) << position;
  EXPECT_EQ(game.held("IR_Diamond"), diamonds);
  game.savePictureIfWanted("supply-all.png");
}

TEST(Supply, KeepsTheFreeDrawsOfAMissedDayWhateverWasDoneBefore) {
  Game game;
  const std::int64_t draws = game.held("IM_GoldDraw");
  // Writes the count of used free draws straight into the player's data, as if all 5 had been
  // drawn that day.
  const auto drawAll = [&game] { game.player().set("player.drawInfo.pools.HeroGoldOnce.freeCount", 5); };
  drawAll();
  game.passDay();
  EXPECT_EQ(game.take("GoldDraws", "1"), codes::kBadRequest) << "nothing was missed";
  drawAll();
  // Two days pass, so yesterday is a day without draws. The 5 belong to the day before it and must
  // not hide the miss.
  game.clock().advance(2 * 86400);
  game.run(1);
  EXPECT_EQ(game.take("GoldDraws", "1"), 0);
  EXPECT_EQ(game.held("IM_GoldDraw"), draws + 2);
}

TEST(Supply, TakesNoDiamondsForWhatFindsNoRoomInTheBag) {
  Game game;
  game.passDay();
  EXPECT_EQ(game.take("Power", "1"), 0);
  // Set after the free share is taken, or stage "2" would be refused for its order instead. The
  // rest of 90 would lead to 950 + 90 = 1040, which the bag does not take.
  game.player().set("player.bag.IR_Power.count", 950);
  const std::int64_t diamonds = game.held("IR_Diamond");
  EXPECT_EQ(game.take("Power", "2"), codes::kFull);
  EXPECT_EQ(game.held("IR_Diamond"), diamonds);
}

}  // namespace
}  // namespace qel
