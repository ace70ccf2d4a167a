// The Seat War by hand: in, a look at a seat, an army on its way, and its seat.
#include <algorithm>
#include <set>

#include "campwar/SeatWarPlayer.h"
#include "legs/TimeUtil.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/campwar/view/CampWarSingleMainMediator.h"
#include "qel/gameplay/campwar/view/map/CampWarCamera.h"
#include "qel/gameplay/campwar/view/map/CampWarMapContext.h"
#include "qel/gameplay/home/api.h"

namespace qel {
namespace {

// Follows armies 1 and 2 through three stages: a tap on a hero of another army, the leader taken
// out and put back, and a march that is called back. The expectations ask the client's game as
// well as the screen, because the picture of an army changes before the army itself is saved.
TEST(SeatWarView, LinesUpAnArmy) {
  TestClient player(seatedPlayer());
  enterSeatWar(player);
  const CampWarGame& game = player.client().get<CampWarSystem>().getCurrentCampWarGame();
  // Joins position and hero of each entry into one string, so a single comparison notices a hero
  // who has changed as well as one who has only moved to another position.
  const auto heroes = [&game](int team) {
    std::string all;
    for (const auto& [position, hero] : game.getTeamByIndex(team)->heroes) all += position + hero + " ";
    return all;
  };
  player.tap("mine.team1").run(1);
  ASSERT_EQ(player.viewName(), "campWarTeamView") << "the chosen army is at home: a tap shows who is in it";
  seatWarPicture(player, "seat-war-team");
  // Both values are copies made before the taps. The second army needs at least one hero, because
  // its first entry is read without a check.
  const std::string before = heroes(1), other = game.getTeamByIndex(2)->heroes.begin()->second;
  // The pair is copied and not referred to: the leader is taken out of the army below, and the
  // name must outlive the entry it came from.
  const auto [position, leader] = *game.getTeamByIndex(1)->heroes.begin();
  player.tap("hero_" + other).run(0.5);
  EXPECT_EQ(heroes(1), before) << "whoever marches with another army stays there";

  // A tap on a hero of this very army takes it out, but at first just on the screen. The game is
  // asked after the switch to army 2, since the switch is what saves the change.
  player.tap("hero_" + leader).run(0.5);
  EXPECT_FALSE(player.shows("fighter_" + leader));
  player.tap("mine.team2").run(1);
  EXPECT_EQ(game.getTeamOf(leader), nullptr) << "choosing another army saves this one";
  player.tap("mine.team1").run(1);
  player.drag("hero_" + leader, {115, 125}).run(0.5);
  ASSERT_TRUE(player.shows("fighter_" + leader)) << "onto the rug above it";
  player.tap("btn_back").run(1);
  // No other army is chosen this time, so leaving the view has to save on its own. Comparing
  // pointers shows that the leader is in the first army itself.
  EXPECT_EQ(game.getTeamOf(leader), game.getTeamByIndex(1)) << "so does going back";

  // Nobody has touched a seat on the map, so the march goes to the one that the screen has chosen
  // by itself.
  player.tap("seat.btn_march").run(1);
  player.tap("mine.team1").run(0.5);
  ASSERT_TRUE(player.shows("armyInfo.retreat_btn")) << "an army that is out shows its ticket";
  seatWarPicture(player, "seat-war-ticket");
  // Apart from what the picture takes, the test runs 1 + 0.5 seconds between the march and the
  // retreat, far less than the fifteen seconds allowed.
  player.tap("armyInfo.retreat_btn").run(3);
  EXPECT_EQ(game.getTeamByIndex(1)->state, CampWarTeamState::kHome) << "within fifteen seconds it may turn back";
}

// Taps a seat as a finger would, by its distance from the middle of the map. A seat 10 pixels to
// the right of the camera's eye is tapped 5 units to the right of the centre if the scale is 0.5.
// The main view of the Seat War must be on top, or the cast to a reference throws.
void touchSeat(TestClient& player, int place) {
  auto& screen = dynamic_cast<CampWarSingleMainMediator&>(*player.client().scene().topView());
  const CampWarMapContext seats(player.client(), player.client().world().get<CampWarGame>());
  const Vec2 fromMiddle = (seats.pixelOf(place) - screen.camera().eye()) * screen.camera().scale();
  player.hand().tap(player.hand().find("map")->worldBounds().center() + fromMiddle);
  player.run(0.3);
}

/// Somebody who has just reached the level comes for the first time.
TEST(SeatWarView, TheFirstDay) {
  // An empty groupId means that no camp has been chosen yet, so this visit has to pass through the
  // choice of a camp, which the other tests skip.
  NewPlayer newcomer = seatedPlayer().with("player.level", 36).with("player.groupId", "");
  for (const char* id : {"H002", "H007", "H009", "H012", "H014", "H016", "H026", "H035"})
    newcomer.with(std::string("player.develop.heroes.") + id,
                  Value::map({{"level", 36}, {"star", 3}, {"quality", 30}}));
  TestClient player(newcomer);
  // The loop below moves on to noon of the second day of the week. Steps of one hour can't jump
  // over the hour it looks for, so it ends after a week at the latest.
  const auto& time = player.server().world().get<TimeUtil>();
  while (time.getWeek(time.now()) != 2 || time.remoteDate(time.now()).hour != 12) player.clock().advance(3600);
  player.run(1).open(kHomeView).run(2);
  // Closing the popups once isn't enough, as another may open when the first is gone. Each round
  // leaves two seconds for that, and the limit of twenty keeps a popup that returns again and
  // again from hanging the test.
  for (int news = 0; news < 20 && player.client().scene().popups().getViewCount() > 0; ++news) {
    player.client().scene().popups().closeAllPopups();
    player.run(2);
  }
  if (!player.shows("Seat War")) player.tap("Side Stages").run(1);
  player.tap("Seat War").run(2);
  player.tap("Group_3").run(1).tap("ok_btn").run(3);
  const CampWarGame& game = player.client().get<CampWarSystem>().getCurrentCampWarGame();
  ASSERT_EQ(player.viewName(), "CampWarDiagramView") << "a camp is chosen, and the hall explains itself";
  player.tap("btn_close").run(1);
  ASSERT_EQ(player.viewName(), "campWarSingleMainView");
  ASSERT_EQ(game.getMyCampId(), "Group_3");
  seatWarPicture(player, "seat-war-first");

  EXPECT_EQ(campLetters(player), 1) << "a letter from the camp names its goal";
  player.tap("bell").run(1);
  EXPECT_TRUE(player.shows("Bell at " + player.client().world().get<TimeUtil>().clockHere("18:00:00")))
      << "the bell says what it is";
  player.tap("OK").run(1);

  bool seated = false;
  // The goal first; who is beaten there looks for something safe.
  for (int army = 1; army <= 3 && !seated; ++army) {
    // The first army marches to the seat that is already chosen. A later one touches places 0 to
    // 48 in turn and stops at the first that reads Safe; if none does, it marches to the last one
    // touched.
    if (army > 1) {
      player.tap("mine.team" + std::to_string(army)).run(0.5);
      // The label is looked for first, so its text is read only where it is on the screen.
      const auto isSafe = [&player] { return player.shows("seat.chance") && player.text("seat.chance") == "Safe"; };
      for (int place = 0; place < 49 && !isSafe(); ++place) touchSeat(player, place);
    }
    player.tap("seat.btn_march").run(1);
    while (game.getTeamByIndex(army)->onTheWay()) {
      player.clock().advance(10);
      player.run(1.5);
    }
    seated = game.getTeamByIndex(army)->state == CampWarTeamState::kSeated;
  }
  EXPECT_TRUE(seated) << "within the first visit";
  // A march is seen in many of the looks below, and the set of keys counts it once. The 130 looks
  // are ten seconds apart, which gives the followers 1300 seconds, a little less than 22 minutes.
  std::set<std::string> followers;
  for (int moment = 0; moment < 130 && followers.size() < 2; ++moment) {
    player.clock().advance(10);
    // The heartbeat is called by hand, because the client runs for a mere tenth of a second while
    // the clock moves by ten.
    player.client().get<CampWarSystem>().heartbeat();
    player.run(0.1);
    for (const auto& [key, one] : game.getMarches())
      if (one.campId == "Group_3" && key.front() == 'n') followers.insert(key);
  }
  EXPECT_GE(followers.size(), 2u);

  // The visit began at noon, so eight hours lead past the bell of 18:00:00, and the evening's
  // yield can be taken.
  player.clock().advance(8 * 3600);
  player.run(32);
  // The camp may have found something.
  player.client().scene().popups().closeAllPopups();
  player.run(1).tap("btn_take").run(1);
  EXPECT_TRUE(player.shows("getRewardView") || player.shows("Lovely")) << "the evening's yield";
}

// One long visit in which each part builds on the state left by the one before: two marches, an
// arrival, a look at neighbouring seats, who sits there, the ranking and the inventions. Steps
// can't be moved without a look at the later ones.
TEST(SeatWarView, SendsAnArmyThatSitsDown) {
  TestClient player(seatedPlayer());
  enterSeatWar(player);
  auto& system = player.client().get<CampWarSystem>();
  const CampWarGame& game = system.getCurrentCampWarGame();
  ASSERT_TRUE(game.isOpen());
  ASSERT_EQ(game.getTeams().size(), 3u);
  seatWarPicture(player, "seat-war-far");
  // The rest needs an open season: in a dark one only the homes are held, as the test about Monday
  // shows.
  ASSERT_FALSE(game.getCampSeason().dark);

  const int goal = game.getTarget();
  // A long delay holds back what the server says about the seat, so the march button is tapped
  // while the client doesn't know the way. It must not claim then that there is none.
  player.setDelay(30);
  touchSeat(player, goal);
  player.tap("seat.btn_march").run(0.1);
  EXPECT_FALSE(player.shows("Nobody can walk there from here.")) << "nobody has looked yet";
  player.setDelay(1);
  player.run(3).tap("seat.btn_march").run(1);
  ASSERT_TRUE(game.getTeams().front().onTheWay()) << "the goal is one tap away";
  // The goal isn't touched again: choosing another army has to keep the chosen seat.
  player.tap("mine.team2").run(0.5).tap("seat.btn_march").run(1);
  ASSERT_TRUE(game.getTeams()[1].onTheWay()) << "and another army goes there, too";
  player.tap("mine.team1").run(0.5).tap("mine.team3").run(0.5);
  seatWarPicture(player, "seat-war-march");
  player.tap("btn_near").run(1);
  seatWarPicture(player, "seat-war-near");
  // A reference to the client's own entry and not a copy, so the state and the place read further
  // down are those after the arrival.
  const CampWarArmy& army = game.getTeams().front();
  // The end is given in milliseconds and the clock takes seconds. With 45 000 milliseconds left,
  // it moves by 55 seconds, ten beyond the arrival.
  player.clock().advance(static_cast<double>(army.end - player.server().world().serverMillis()) / 1000 + 10);
  player.run(3);
  EXPECT_EQ(army.state, CampWarTeamState::kSeated);
  EXPECT_EQ(game.getMapGrid(army.at).campId, "Group_2") << "the hall shows it, though the client had slept";
  EXPECT_FALSE(game.getMarches().contains(army.key()));
  player.tap("mine.team1").run(1);
  player.tap("btn_near").run(1);
  seatWarPicture(player, "seat-war-own");
  EXPECT_TRUE(player.shows("CampWar_BuildingLayer.own1")) << "from far one finds the own seat by its face";
  // The iterator found below points into this list, so the list has to stay within reach until the
  // seat has been touched.
  const auto& next = game.getHall().seat(army.at).next;
  const auto foreign =
      std::ranges::find_if(next, [&](int place) { return game.getMapGrid(place).campId != "Group_2"; });
  // Without a neighbouring seat outside the own camp there would be nothing to dereference, so the
  // test stops here.
  ASSERT_NE(foreign, next.end());
  touchSeat(player, *foreign);
  player.run(1);
  seatWarPicture(player, "seat-war-leaves");
  EXPECT_TRUE(player.shows("seat.leaves")) << "what becomes of its seat is read before it marches on";
  // The question who sits there is about the chosen seat, so the army's own one has to be chosen
  // again after the look at its neighbour.
  touchSeat(player, army.at);
  player.tap("btn_near").run(1);
  player.tap("mine.team1").run(1);
  seatWarPicture(player, "seat-war-seated");
  player.tap("seat.btn_who").run(1);
  EXPECT_EQ(player.text("army.name"), "tester");
  EXPECT_NE(player.text("army.honour").find("Level 60"), std::string::npos);
  EXPECT_TRUE(player.shows("fight.btn_watch")) << "how it was taken can be watched";
  seatWarPicture(player, "seat-war-who");
  player.tap("btn_close").run(1);
  player.tap("scores").run(2);
  EXPECT_EQ(player.text("main.people.own.name"), "tester");
  // A text without a number makes stoi throw, so a missing rank fails the test as well.
  EXPECT_GT(std::stoi(player.text("main.people.own.rank")), 0) << "an army sits, so there is some honour";
  seatWarPicture(player, "seat-war-ranks");
  player.tap("main.btn_close").run(1);
  player.tap("tools.tech_btn").run(2);
  player.tap("main.base_tech.btn_base").run(1);
  EXPECT_EQ(game.getMember().base, 1) << "the welcome gift pays the first level";
  seatWarPicture(player, "seat-war-inventions");
}

/// Whoever looks on as Monday comes sees everybody get up.
TEST(SeatWarView, TheHallBeginsAnewBeforeOnesEyes) {
  TestClient player(seatedPlayer());
  enterSeatWar(player);
  const CampWarGame& game = player.client().get<CampWarSystem>().getCurrentCampWarGame();
  // Counts the seats that somebody holds, where an owner of 0 stands for nobody: 49 owners with 9
  // zeros make 40. The size is made signed before the count is taken away from it.
  const auto held = [&game] {
    const SeatHall::Owners owners = game.getOwners();
    return static_cast<long>(owners.size()) - std::ranges::count(owners, 0);
  };
  const auto& time = player.server().world().get<TimeUtil>();
  while (time.getWeek(time.now()) != 7 || time.remoteDate(time.now()).hour != 4) player.clock().advance(3600);
  // Fills up the hour to its 59th minute, so 4:20 moves on by 39 minutes. The seconds stay as they
  // are.
  player.clock().advance(60 * (59 - time.remoteDate(time.now()).min));
  // Two runs of 32 seconds are longer than the minute that is left. The hall must still be open
  // after the first and dark after the second, so the change happens while the client is looking
  // on.
  player.run(32);
  ASSERT_FALSE(game.getCampSeason().dark);
  ASSERT_GT(held(), 20);
  player.run(32);
  EXPECT_TRUE(game.getCampSeason().dark);
  EXPECT_EQ(held(), SeatHall::kCamps) << "only homes";
}

TEST(SeatWarView, IsASceneOfItsOwnForLinksFromAnywhere) {
  // The link names a view, the scene it needs and how it is opened. The player isn't in that scene
  // yet, so it has to be loaded first, and the way back leads through the guide before it ends at
  // home.
  TestClient player(seatedPlayer());
  player.clock().advance(36 * 3600);
  player.run(1);
  ASSERT_TRUE(
      player.client().get<CampWarSystem>().openLink("view://campWarTechPersonView&scene=campWarScene&viewType=push"));
  player.run(0.7);
  EXPECT_EQ(player.viewName(), "loadingView") << "something to read while the curtain is closed";
  player.wait("campWarTechPersonView").run(1);
  player.tap("btn_back").wait("CampWarDiagramView").run(1);
  player.tap("btn_close").run(1).tap("btn_back").wait("homeView");
}

// Goes round the pages in both directions: left of the first page is the last, and a drag by 60 to
// the right turns back one more. A drag by 30 the other way is too short and must leave the page
// as it is.
TEST(SeatWarView, ExplainsItselfInPagesThatGoRound) {
  TestClient player(seatedPlayer());
  enterSeatWar(player);
  player.tap("help.btn_guide").run(1);
  const auto title = [&player] { return player.text("main.title_bg.title_label"); };
  EXPECT_EQ(title(), "Sit down, get up");
  player.tap("main.left_btn").run(0.5);
  EXPECT_EQ(title(), "What helps you") << "before the first page comes the last one";
  seatWarPicture(player, "seat-guide-3");
  player.drag("main.touch_layer", {60, 0}).run(0.5);
  EXPECT_EQ(title(), "What is where");
  seatWarPicture(player, "seat-guide-2");
  player.drag("main.touch_layer", {-30, 0}).run(0.5);
  EXPECT_EQ(title(), "What is where") << "that was no turn of a page";
}

}  // namespace
}  // namespace qel
