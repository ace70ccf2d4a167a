// The Seat War by hand: in, a look at a seat, an army on its way, and its seat.
#include "campwar/SeatWarPlayer.h"

namespace qel {
namespace {

TEST(SeatWarView, SendsAnArmyThatSitsDown) {
  TestClient player(seatedPlayer());
  enterSeatWar(player);
  auto& system = player.client().get<CampWarSystem>();
  const CampWarGame& game = system.getCurrentCampWarGame();
  ASSERT_TRUE(game.isOpen());
  ASSERT_EQ(game.getTeams().size(), 3u);
  seatWarPicture(player, "seat-war-far");
  ASSERT_FALSE(game.getCampSeason().dark);

  player.tap("seat.btn_march").run(1);
  ASSERT_TRUE(game.getTeams().front().onTheWay()) << "the goal is one tap away";
  seatWarPicture(player, "seat-war-march");
  player.tap("btn_near").run(1);
  seatWarPicture(player, "seat-war-near");
  player.clock().advance(130);
  player.run(3);
  const CampWarArmy& army = game.getTeams().front();
  EXPECT_EQ(army.state, CampWarTeamState::kSeated);
  EXPECT_EQ(game.getMapGrid(army.at).campId, "Group_2") << "the hall shows it, though the client had slept";
  EXPECT_FALSE(game.getMarches().contains(army.key()));
  player.tap("mine.team1").run(1);
  player.tap("mine.team1").run(1);
  seatWarPicture(player, "seat-war-seated");
  player.tap("scores").run(2);
  EXPECT_EQ(player.text("main.people.own.name"), "tester");
  EXPECT_GT(std::stoi(player.text("main.people.own.rank")), 0) << "an army sits, so there is some honour";
  seatWarPicture(player, "seat-war-ranks");
  player.tap("main.btn_close").run(1);
  player.tap("tools.tech_btn").run(2);
  player.tap("main.base_tech.btn_base").run(1);
  EXPECT_EQ(game.getMember().base, 1) << "the welcome gift pays the first level";
  seatWarPicture(player, "seat-war-inventions");
}

TEST(SeatWarView, IsASceneOfItsOwnForLinksFromAnywhere) {
  TestClient player(seatedPlayer());
  player.clock().advance(36 * 3600);
  player.run(1);
  ASSERT_TRUE(player.client().get<CampWarSystem>().openLink(
      "view://campWarTechPersonView&scene=campWarScene&viewType=push"));
  player.run(0.7);
  EXPECT_EQ(player.viewName(), "loadingView") << "something to read while the curtain is closed";
  player.wait("campWarTechPersonView").run(1);
  player.tap("btn_back").wait("campWarSingleMainView").run(1);
  player.tap("btn_back").wait("homeView");
}

}  // namespace
}  // namespace qel
