// What a player hears of the Seat War while he does something else, and how views show it.
#include <gtest/gtest.h>

#include "campwar/CampWarPlayer.h"
#include "engine/Stage.h"
#include "legs/TimeUtil.h"
#include "protocol/campwar.h"
#include "qel/base/AlertView.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/campwar/api.h"
#include "qel/gameplay/campwar/service/CampWarService.h"
#include "qel/gameplay/campwar/view/CampWarSeatMediator.h"
#include "qel/gameplay/home/model/SystemPrompts.h"
#include "server/features/campwar/CampWarHost.h"

namespace qel {
namespace {

using namespace protocol::campwar;

// Checks that the client hears of events on the server and shows them at the right time and place.
// Most tests edit the server's records to create a situation, then let the client learn of it
// through a heartbeat, a request for the hall or a push, and run some frames before they look at
// texts, the game or the requests sent. The edit must come before the request, since the client
// knows nothing of it otherwise. Each test begins in the hall on a Tuesday with all popups closed.
class SeatNews : public testing::Test {
 protected:
  SeatNews() : player(seatedPlayer()) {
    enterCampWar(player);
    player.client().scene().popups().closeAllPopups();
    player.run(1);
  }
  // Goes forward in steps of ten minutes on the server's clock, with 1 for Monday and 7 for
  // Sunday. When it has to move at all, it stops within the first ten minutes of the hour.
  void toWeekday(int weekday, int hour) {
    const auto& time = player.server().world().get<TimeUtil>();
    while (time.getWeek(time.now()) != weekday || time.remoteDate(time.now()).hour != hour) player.clock().advance(600);
  }
  /// Lets an army march and arrive. From then on the player gets a share of the rewards that the camp finds.
  void marchAndArrive() {
    player.tap("seat.btn_march").run(1);
    player.clock().advance(300);
    // The army has arrived on the server by now; the heartbeat brings the result to the client.
    system.heartbeat();
    player.run(1);
  }
  /// A secret of the server, to change what other players have done there.
  Value& record(const std::string& name) { return player.server().secret(name); }

  std::string teamKey(int team) { return player.player().roleId() + ":" + std::to_string(team); }
  /// Makes an army so weak that every rival wins against it.
  void weaken(int team) {
    Value& heroes = record("seatTeam." + teamKey(team)).edit("data").edit("waves").editAt(0).edit("formation");
    for (std::size_t i = 0; i < heroes.size(); ++i)
      for (const char* name : {"atk", "def", "hpMax"}) heroes.editAt(i).edit("fighter").set(name, 1);
  }
  /// Gives a seat to a camp.
  void giveSeat(int xy, int camp) {
    // The owners are listed by place and not by key, and hold the bare number of the camp: 2 means
    // Group_2.
    record("seatWeek.hall").edit("owners").editAt(static_cast<std::size_t>(game.getHall().placeOf(xy))) = camp;
  }
  /// Puts these armies of the player onto a seat, and removes all other armies from the hall.
  void putArmies(const std::vector<int>& teams, int xy) {
    const int place = game.getHall().placeOf(xy);
    giveSeat(xy, 2);
    Value sitting = Value::map();
    // Where an army sits is recorded twice, in the army itself and in the hall's list, and both
    // must agree. The list is replaced as a whole, which removes the other armies from the hall,
    // though their own records stay as they are.
    for (const int team : teams) {
      Value& army = record("seatArmy." + teamKey(team));
      army.set("state", static_cast<int>(CampWarTeamState::kSeated));
      army.set("at", place);
      army.set("rested", player.server().world().serverMillis());
      sitting.set(teamKey(team), place);
    }
    record("seatWeek.hall").set("sitting", sitting);
  }
  bool reads(std::string_view words) {
    return std::ranges::any_of(player.texts(), [words](const std::string& one) { return one.find(words) != one.npos; });
  }

  // Members are initialised from top to bottom, so the player has to stay above the two references
  // that are taken from its client.
  int phaseChanges = 0;
  TestClient player;
  CampWarSystem& system = player.client().get<CampWarSystem>();
  const CampWarGame& game = system.getCurrentCampWarGame();
};

TEST_F(SeatNews, ATipTellsHowAMarchHasEnded) {
  marchAndArrive();
  const auto texts = player.texts();
  // Chance and the neighbours decide this fight, so the tip of a victory and that of a defeat are
  // both right.
  EXPECT_TRUE(std::ranges::any_of(
      texts, [](const std::string& one) { return one.ends_with(" is ours.") || one.starts_with("Folded at "); }));
}

TEST_F(SeatNews, FoundRewardsAreShownOnlyInTheHall) {
  marchAndArrive();
  player.tap("tools.tech_btn").run(2);
  const int place = game.getHall().placeOf(3001);
  // The record is what the server can pay out, and the push below is how the client hears of it,
  // so the test needs both.
  record("seatWeek.hall").set("found", Value::list({Value::map({{"place", place}, {"camp", 2}})}));
  player.server().tell({&player.player()}, kGroupFirstBoxReward, Value::map({{"xy", 3001}, {"campId", "Group_2"}}));
  player.run(2);
  ASSERT_EQ(game.getFindCount(), 1);
  EXPECT_FALSE(player.shows("getRewardView")) << "not over whatever the player does";
  player.tap("btn_back").run(2);
  EXPECT_TRUE(player.shows("getRewardView"));
  EXPECT_EQ(player.sent(kObtainBattleRewards).size(), 1u);
}

TEST_F(SeatNews, FoundRewardsWaitUntilThePopupCloses) {
  marchAndArrive();
  player.open(kAlertView, {.content = "Read this first", .sureBtn = true}).run(1);
  const int place = game.getHall().placeOf(3001);
  record("seatWeek.hall").set("found", Value::list({Value::map({{"place", place}, {"camp", 2}})}));
  player.server().tell({&player.player()}, kGroupFirstBoxReward, Value::map({{"xy", 3001}, {"campId", "Group_2"}}));
  player.run(2);
  EXPECT_FALSE(player.shows("getRewardView"));
  // Nothing else happens between the two checks, so it is the closing popup that lets the rewards
  // appear.
  player.client().scene().popups().closeAllPopups();
  player.run(3);
  EXPECT_TRUE(player.shows("getRewardView"));
  EXPECT_EQ(player.sent(kObtainBattleRewards).size(), 1u);
}

TEST_F(SeatNews, TwoFindsAtOnceAreTakenWithOneRequest) {
  marchAndArrive();
  Value found = Value::list();
  for (const int xy : {3001, 3005}) found.push(Value::map({{"place", game.getHall().placeOf(xy)}, {"camp", 2}}));
  record("seatWeek.hall").set("found", found);
  for (const int xy : {3001, 3005})
    player.server().tell({&player.player()}, kGroupFirstBoxReward, Value::map({{"xy", xy}, {"campId", "Group_2"}}));
  player.run(3);
  EXPECT_TRUE(player.shows("getRewardView"));
  // The first request already takes both finds, although each of them was announced by a push of
  // its own.
  EXPECT_EQ(player.sent(kObtainBattleRewards).size(), 1u) << "the second one would be refused";
}

TEST_F(SeatNews, ANewReportGivesTheHomeScreenARedPoint) {
  player.tap("btn_back").run(1);
  // News come with the answer to any request.
  const auto ask = [this] {
    player.client().get<CampWarService>().ask(protocol::mailbox::kAllMails, Value::map());
    player.run(1);
  };
  // Brings the client up to date first, so that the red point below can come only from the new
  // report.
  ask();
  ASSERT_FALSE(system.hasRedPoint());
  record("seatMember." + player.player().roleId()).set("newReports", 1);
  ask();
  EXPECT_TRUE(system.hasRedPoint());
  system.requestReports(false, [](const auto&) {});
  player.run(1);
  EXPECT_FALSE(system.hasRedPoint()) << "they are read";
}

/// The player's own army stands on the left, whether it has attacked or defended.
TEST_F(SeatNews, TheReplayOfADefenceNamesThePlayerFirst) {
  marchAndArrive();
  std::string id;
  system.requestReports(false, [&id](const auto& reports) { id = reports.at(0).fight.reportId; });
  player.run(1);
  ASSERT_FALSE(id.empty());
  // Turns a real fight round: a neighbour now attacks and the player defends. The fight had to be
  // fetched first, because its id is needed here.
  Value& seatFight = record("seatFight." + id);
  seatFight.set("usher", 0);
  seatFight.edit("fight").set("attacker", "n1_1");
  seatFight.edit("fight").set("defender", player.player().roleId());
  system.watch(id);
  // The dash after the name shows that the player comes first.
  player.wait("tester – ");
}

TEST_F(SeatNews, WithoutAConnectionTheHallSendsNoRequests) {
  player.tap("seat.btn_march").run(1);
  ASSERT_TRUE(game.getTeamByIndex(1)->onTheWay());
  const std::size_t before = player.sent(kHeartbeat).size();
  player.setReachable(false);
  // The march ends while the server can't be reached. That is the moment when a client could ask
  // for the result again and again, in each frame.
  player.clock().advance(300);
  player.run(60);
  player.setReachable(true);
  player.run(10);
  EXPECT_FALSE(game.getTeamByIndex(1)->onTheWay());
  // About 70 seconds have passed, so ten is far below one request per frame but leaves room for
  // the usual heartbeats.
  EXPECT_LT(player.sent(kHeartbeat).size() - before, 10u);
}

TEST_F(SeatNews, AnotherSeatIsProposedWhenTheCampHasTakenTheFirstOrMarchesThere) {
  // The first round fills the proposed seat with marches, and the second gives whatever is
  // proposed by then to the camp.
  for (const bool taken : {false, true}) {
    const std::string proposed = player.text("seat.name");
    int place = 0;
    while (game.getSeatName(place) != proposed) ++place;
    const SeatHall::Seat& seat = game.getHall().seat(place);
    const Value ours = Value::map({{"campId", "Group_2"}, {"toXy", seat.key}});
    Value marches = Value::map();
    // As many armies as the seat has room for, so that none is left for the player's own.
    for (int army = 1; army <= seat.room; ++army) marches.set("9_1:" + std::to_string(army), ours);
    player.server().tell({&player.player()}, kCellsChangeDiff,
                         taken ? Value::map({{"cells", Value::map({{std::to_string(seat.key), ours}})}})
                               : Value::map({{"marches", marches}}));
    // Goes on frame by frame and stops at the first one with another proposal, because the tap
    // after the loop has to follow it at once.
    for (int frame = 0; frame < 30 && player.text("seat.name") == proposed; ++frame) player.step();
    EXPECT_NE(player.text("seat.name"), proposed) << taken;
  }
  // The button now stands for a seat that the player has had no time to read, so this tap must not
  // send an army.
  player.hand().tap(player.hand().require("seat.btn_march").worldBounds().center());
  player.run(1);
  EXPECT_TRUE(player.sent(kTeamGoMarch).empty()) << "the tap was meant for the other seat";
  EXPECT_TRUE(player.shows("seat.chance"));
}

/// Most armies that attack a seat belong to neighbours.
TEST_F(SeatNews, APlayerIsWarnedWhenNeighboursAttackTheSeat) {
  putArmies({1}, 3001);
  giveSeat(3000, 3);
  auto& war = player.server().get<CampWarHost>();
  // The first army of the third camp is put at home on 3000, which that camp has just been given,
  // so that it can set out for the player's seat next to it.
  CampWarArmy& rival = war.armies().edit(record("seatCamp.3")["company"].at(0).text());
  rival.state = CampWarTeamState::kHome;
  rival.at = game.getHall().placeOf(3000);
  ASSERT_TRUE(war.depart(rival, game.getHall().placeOf(3001)));
  player.run(1);
  EXPECT_TRUE(reads("An army marches on Teapot aisle"));
}

TEST_F(SeatNews, AnyAnswerCanTellOfANewWeek) {
  const Connection listening =
      player.client().world().events().on<None>(EVT_CAMPWAR_PHASE_CHANGE, [this](const None&) { ++phaseChanges; });
  // The server forgets clients that it hasn't heard for 90 seconds, so no push tells this one of the new week.
  player.clock().advance(7 * 24 * 3600);
  player.run(1);
  system.heartbeat();
  player.run(1);
  // Exactly one: further answers from the new week must not announce it again.
  EXPECT_EQ(phaseChanges, 1);
}

/// At ten o'clock neighbours give something to their camp's techs.
TEST_F(SeatNews, GiftsOfNeighboursToTechsShowAtOnce) {
  // It is a few minutes past nine now, so the 70 steps of a minute below end after ten.
  toWeekday(3, 9);
  system.requestHall();
  player.run(1);
  // A tech's progress falls back when it gains a level, so each level counts 10,000. Level 1 with
  // 500 gives 10,500, and level 2 with 0 gives 20,000, which is still more.
  const auto given = [this] {
    std::int64_t sum = 0;
    for (const char* id : {"GBT_G1_1", "GBT_G1_2", "GBT_G1_3"})
      sum += game.getPlayerTech().getExp(id) + 10'000 * game.getPlayerTech().getLevel(id);
    return sum;
  };
  const std::int64_t before = given();
  for (int minute = 0; minute < 70; ++minute) {
    player.clock().advance(60);
    // One heartbeat a minute keeps the client within the 90 seconds after which the server would
    // forget it.
    system.heartbeat();
    player.run(0.1);
  }
  EXPECT_GT(given(), before);
}

TEST_F(SeatNews, TheNoticeIsUpToDateWhenItOpens) {
  // No push tells of this change, so the notice can be right only if opening it asks the server.
  record("seatCamp.2")
      .set("notice", Value::map({{"releasePerson", "Ann"}, {"notice", "Aisles first"}, {"createTime", 1}}));
  player.tap("tools.btn_notice").run(1);
  EXPECT_EQ(player.text("content"), "Aisles first");
}

/// A new army is empty, and the odds of an army change with its heroes.
TEST_F(SeatNews, TheOddsFollowTheHeroesOfAnArmy) {
  // A copy, because the next request empties the army in the game.
  const std::map<std::string, std::string> heroes = game.getTeamByIndex(2)->heroes;
  system.requestSaveGbTeams(2, {});
  player.run(1).tap("mine.team2").run(1);
  // The army is empty, so this tap must not send it anywhere.
  player.tap("seat.btn_march").run(1);
  ASSERT_FALSE(game.getTeamByIndex(2)->onTheWay());
  std::map<int, std::string> back;
  // The game keeps positions as text, while the request takes them as numbers.
  for (const auto& [position, hero] : heroes) back[std::stoi(position)] = hero;
  system.requestSaveGbTeams(2, back);
  player.run(1).tap("seat.btn_march").run(1);
  EXPECT_TRUE(game.getTeamByIndex(2)->onTheWay());
}

TEST_F(SeatNews, HealingIncludesAHeroWhoWasJustPlaced) {
  player.tap("mine.team1").run(1);
  const std::string hero = game.getTeamByIndex(1)->heroes.begin()->second;
  // The tap takes the hero out of the first army, and going to the other army and back makes sure
  // that the view has let go of him. The check below confirms that he belongs to no army.
  player.tap("hero_" + hero).run(0.5).tap("mine.team2").run(1).tap("mine.team1").run(1);
  ASSERT_EQ(game.getTeamOf(hero), nullptr);
  const std::int64_t now = player.server().world().serverMillis();
  // A hero without an army has his health in the member's record, not in that of an army.
  record("seatMember." + player.player().roleId())
      .set("fighters", Value::map({{hero, Value::map({{"hp", 0.4}, {"time", now}})}}));
  system.heartbeat();
  player.run(1);
  EXPECT_FALSE(player.shows("strength.btn_mend")) << "nobody in this army is hurt";
  // Puts him back in the view. Mending has to include him, although he was in no army a moment
  // ago.
  player.tap("hero_" + hero).run(0.5);
  ASSERT_TRUE(player.shows("strength.btn_mend"));
  // The army has three heroes and one of them has 0.4 left, so 0.6 / 3 = 20% of its strength is
  // missing, at a price of 1 for each percent.
  EXPECT_EQ(player.text("strength.btn_mend.price"), "20") << "a third of the army lacks 60%";
  player.savePictureIfWanted("seat-war-mend.png");
  player.tap("strength.btn_mend").run(1);
  EXPECT_EQ(game.getTeamOf(hero), game.getTeamByIndex(1));
  EXPECT_EQ(game.getHealth(hero), 1);
}

TEST_F(SeatNews, AnArmyThatIsTooHurtCannotMarch) {
  Value hurt = Value::map();
  // All heroes of the first army fall to 30%, while the second army stays as it was and can still
  // march.
  for (const auto& [position, hero] : game.getTeamByIndex(1)->heroes) hurt.set(hero, 0.3);
  Value& army = record("seatArmy." + player.player().roleId() + ":1");
  army.set("hp", hurt);
  army.set("rested", player.server().world().serverMillis());
  system.heartbeat();
  player.run(1);
  player.savePictureIfWanted("seat-war-hurt.png");
  EXPECT_EQ(player.text("seat.way"), system.text("15252"));
  player.tap("seat.btn_march").run(1);
  EXPECT_TRUE(player.sent(kTeamGoMarch).empty());
  // The hall chooses an army when it opens, so it is left and opened again to see that it passes
  // over the hurt one.
  player.tap("btn_back").run(1);
  ASSERT_TRUE(system.openLink("view://campWarSingleMainView&viewType=push"));
  player.run(3).tap("seat.btn_march").run(1);
  ASSERT_EQ(player.sent(kTeamGoMarch).size(), 1u) << "the hall opens with an army that can";
  EXPECT_EQ(player.sent(kTeamGoMarch).front()["team"].integer(), 2);
}

TEST_F(SeatNews, AnArmyOnItsWayCannotBeChanged) {
  player.tap("seat.btn_march").run(1);
  EXPECT_EQ(player.text("seat.way"), "This army is on its way.");
  player.open(kCampWarTeamView, {.team = 1}).run(1).tap("bench.auto_btn").run(0.5);
  EXPECT_TRUE(reads("is on its way"));
}

/// The finger goes on over the heroes of the other army.
TEST_F(SeatNews, ADragEndsWhenAnotherFingerOpensAnotherArmy) {
  player.client().scene().popups().closeAllPopups();
  player.open(kCampWarTeamView, {.team = 2}).run(2);
  const auto middle = [this](const std::string& what) { return player.hand().require(what).worldBounds().center(); };
  const std::string place = "matrix.floor_" + game.getTeamByIndex(1)->heroes.begin()->first,
                    other = "matrix.floor_" + game.getTeamByIndex(2)->heroes.begin()->first;
  const Vec2 at = middle(place), aside{1100, 620}, tab = middle("mine.team2");
  // Moves a hero of the second army to the position that a hero of the first one has. The finger
  // at this point is then over a hero in both armies, whichever of them is shown.
  player.drag(other, at - middle(other)).run(0.5).tap("mine.team1").run(0.5);
  const auto heroes = [this] { return std::pair(game.getTeamByIndex(1)->heroes, game.getTeamByIndex(2)->heroes); };
  // Taken after the drag above, which was meant to change the second army.
  const auto before = heroes();
  Stage& stage = player.client().stage();
  // Finger 1 lifts a hero of the first army and holds him while finger 2 taps the tab of the
  // second. When finger 1 then lets go beside the floor, no hero of either army may be moved or
  // removed.
  stage.touch({.id = 1, .phase = Touch::Phase::Began, .at = at});
  stage.touch({.id = 1, .phase = Touch::Phase::Moved, .at = at + Vec2{0, 60}});
  for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) stage.touch({2, phase, tab});
  for (const auto phase : {Touch::Phase::Moved, Touch::Phase::Ended}) stage.touch({1, phase, aside});
  player.run(0.5).tap("btn_back").run(1);
  EXPECT_EQ(heroes(), before);
}

TEST_F(SeatNews, ARecoveringArmyCannotBeChanged) {
  Value& army = record("seatArmy." + teamKey(1));
  army.set("state", static_cast<int>(CampWarTeamState::kRecovers));
  // Fifty minutes ahead in milliseconds, so the army is still recovering throughout the test.
  army.set("end", player.server().world().serverMillis() + 3'000'000);
  system.heartbeat();
  player.run(1);
  EXPECT_EQ(player.text("seat.way"), "This army is being ironed. Hurry it along or wait, then mend it.");
  player.open(kCampWarTeamView, {.team = 1}).run(1).tap("bench.auto_btn").run(0.5);
  EXPECT_TRUE(reads("is being ironed")) << "nobody can call it home";
}

/// The seat has room for two armies.
TEST_F(SeatNews, ASeatIsNotLostWhileAnotherArmyHoldsIt) {
  const int aisle = game.getHall().placeOf(3001), beside = game.getHall().placeOf(3000);
  const std::int64_t now = player.server().world().serverMillis();
  const std::string rival = record("seatCamp.3")["company"].at(0).text();
  putArmies({1, 2}, 3001);
  giveSeat(3000, 3);
  // Builds an attack that arrives in one second. The hall's list and the army's record must name
  // the same arrival, just as they must agree about sitting armies.
  record("seatWeek.hall").set("marching", Value::map({{rival, now + 1000}}));
  Value& attacker = record("seatArmy." + rival);
  attacker.set("state", static_cast<int>(CampWarTeamState::kMarch));
  // At 30% the attacker can still beat the weakened first army, but not the second one as well,
  // which keeps the seat.
  attacker.set("hp", Value::map({{"all", 0.3}}));
  for (const auto& [name, value] :
       {std::pair("at", std::int64_t{beside}), {"to", aisle}, {"start", now}, {"end", now + 1000}})
    attacker.set(name, value);
  weaken(1);
  player.clock().advance(2);
  system.heartbeat();
  player.run(1);
  ASSERT_EQ(game.getTeamByIndex(1)->state, CampWarTeamState::kRecovers);
  ASSERT_EQ(game.getTeamByIndex(2)->state, CampWarTeamState::kSeated);
  EXPECT_TRUE(reads("Folded at Teapot aisle"));
  EXPECT_FALSE(reads("is lost"));
}

TEST_F(SeatNews, ATipTellsOfADefeatOnASeatThatWasLostMeanwhile) {
  // The seat belongs to the player's own camp when the army leaves, so the march counts as a
  // movement and not as an attack.
  giveSeat(5006, 2);
  record("seatWeek.hall").set("sitting", Value::map());
  system.requestHall();
  player.run(1);
  system.requestTeamGoMarch(1, game.getHall().placeOf(5006));
  player.run(0.5);
  ASSERT_EQ(game.getTeamByIndex(1)->state, CampWarTeamState::kMovement);
  weaken(1);
  // Only now, with the army on its way, does the seat change hands. Had the client known of it
  // earlier, the state checked above would have been that of an attack.
  giveSeat(5006, 3);
  player.clock().advance(30);
  system.heartbeat();
  player.run(1);
  ASSERT_EQ(game.getTeamByIndex(1)->state, CampWarTeamState::kRecovers);
  EXPECT_TRUE(reads("Folded at Balcony"));
}

TEST_F(SeatNews, ATipTellsWhyAnArmySitsOnAnotherSeat) {
  // The lambda returns nothing because ASSERT_EQ needs that, and a failure there leaves only the
  // lambda and not the test.
  const auto march = [this](int xy, CampWarTeamState as) {
    system.requestHall();
    player.run(0.5);
    system.requestTeamGoMarch(1, game.getHall().placeOf(xy));
    player.run(0.5);
    ASSERT_EQ(game.getTeamByIndex(1)->state, as);
  };
  const auto arrive = [this] {
    player.clock().advance(30);
    system.heartbeat();
    player.run(1);
    ASSERT_EQ(game.getTeamByIndex(1)->state, CampWarTeamState::kSeated);
    ASSERT_EQ(game.getTeamByIndex(1)->at, game.getHall().placeOf(5006));
  };
  giveSeat(5006, 2);
  giveSeat(4006, 3);
  record("seatWeek.hall").set("sitting", Value::map());
  // First gives the army a seat of its own on 5006, to which it can return when the second march
  // finds no place.
  march(5006, CampWarTeamState::kMovement);
  arrive();
  march(4006, CampWarTeamState::kMarch);
  // While the army marches to attack 4006, its own camp takes the seat and another army of the
  // camp sits down there. The player's army goes back to 5006, and arrive() checks this a second
  // time.
  giveSeat(4006, 2);
  record("seatWeek.hall")
      .edit("sitting")
      .set(record("seatCamp.2")["company"].at(0).text(), game.getHall().placeOf(4006));
  arrive();
  EXPECT_TRUE(reads("Your camp already has Balcony (4,6)"));
}

/// An army that comes too late is home again, and the player is told to claim its oil.
TEST_F(SeatNews, OilCanBeClaimedSoonAfterTheLastTime) {
  Value& member = record("seatMember." + player.player().roleId());
  // The last claim was made just now, so the time since then can't be what enables the button.
  member.set("taken", player.server().world().serverMillis());
  // Gold alone, 7 here, leaves the button gray; 20 oil makes it usable.
  for (const int oil : {0, 20}) {
    member.set("stored", Value::map({{"IR_Gold", 7}, {"IR_GBMine", oil}}));
    system.heartbeat();
    player.run(0.5);
    EXPECT_EQ(player.hand().require("btn_take").gray(), oil == 0);
  }
  player.tap("btn_take").wait("getRewardView");
}

TEST_F(SeatNews, OnlyTheGuardsOfOtherCampsAreToBeBeaten) {
  const int place = game.getHall().placeOf(5006);
  for (const auto& [camp, promise] : {std::pair("Group_3", true), {"Group_2", false}}) {
    // The change names an owner but no armies, so in both rounds a coat keeps the seat and only
    // the camp differs.
    player.server().tell({&player.player()}, kCellsChangeDiff,
                         Value::map({{"cells", Value::map({{"5006", Value::map({{"campId", camp}})}})}}));
    player.run(0.5).open(kCampWarSeatView, {.place = place}).run(1);
    EXPECT_TRUE(player.text("keeper").starts_with("Coat on a chair")) << camp;
    EXPECT_EQ(reads("Beat them"), promise) << camp;
    player.savePictureIfWanted(promise ? "seat-coat-foreign.png" : "seat-coat-own.png");
    player.client().scene().popups().closeAllPopups();
    player.run(0.5);
  }
}

TEST_F(SeatNews, ReportsOfTheCampTellHowFightsHaveEnded) {
  marchAndArrive();
  player.tap("tools.btn_reports").run(1);
  player.tap(system.text("CampWar_Reports_Camp")).run(1);
  player.savePictureIfWanted("seat-camp-fights.png");
  // Either camp may have won, so both wordings count, but the report must name the player.
  EXPECT_TRUE(reads("tester took it from ") || reads(" held it against tester"));
}

TEST_F(SeatNews, InvalidTeamKeysAndPositionsAreIgnored) {
  // A key is a role id, a colon and the number of the army. These lack one or more of them, or
  // have a word for the number, and must not reach the server.
  for (const char* key : {"", "somebody", "somebody:", "somebody:first"}) system.requestGetGBTeamInfo(key, {});
  player.run(1);
  EXPECT_TRUE(player.sent(kGetGBTeamInfo).empty());

  const auto& [place, hero] = *game.getTeamByIndex(1)->heroes.begin();
  Value army = writeFields(*game.getTeamByIndex(1));
  // One hero keeps a valid position, and two have positions that are no numbers. The bad entries
  // must not cost the army its good one.
  army.set("heroes", Value::map({{place, hero}, {"front", "H002"}, {"", "H007"}}));
  // Made before sync(), since the hero's name above is a reference into the army that sync() can
  // replace.
  const std::string shown = "fighter_" + hero;
  system.getCurrentCampWarGame().sync(
      Value::map({{"gbPlayer", Value::map({{"playerInherit", Value::map({{"campId", game.getMyCampId()}})},
                                           {"teams", Value::map({{"1", army}})}})}}));
  player.tap("mine.team1").run(1);
  EXPECT_TRUE(player.shows(shown));
}

/// Players without a camp learn from the calendar whether the hall is closed, and all others from the server. Both must
/// agree.
TEST_F(SeatNews, ClientAndServerAgreeOnTheRestDay) {
  // The rest day with the days before and after it, so that a calendar which is wrong by one day
  // shows up.
  for (const int weekday : {7, 1, 2}) {
    toWeekday(weekday, 11);
    // The server's answer tells the game whether today is the rest day, while the other side of
    // the comparison only looks at the clock.
    player.client().get<CampWarSystem>().requestHall();
    player.run(1);
    EXPECT_EQ(isCampWarRestDay(player.client().world()), game.getCampSeason().isRestDay) << weekday;
    EXPECT_EQ(game.getCampSeason().isRestDay, weekday == 1);
  }
}

TEST_F(SeatNews, TheHomeScreenInvitesExceptOnTheRestDay) {
  const auto invites = [this](int weekday) {
    toWeekday(weekday, 11);
    // Goes on to a quarter to twelve. At 11:07 this is 45 * 60 - 60 * 7 = 2280 seconds, or 38
    // minutes. It can't be negative here, because toWeekday() has stopped within the first ten
    // minutes of the hour.
    player.clock().advance(
        45 * 60 -
        60 * player.server().world().get<TimeUtil>().remoteDate(player.server().world().get<TimeUtil>().now()).min);
    player.run(0.1);
    for (const SystemPrompt& prompt : currentPrompts(player.client().world()))
      if (prompt.id == "GoupBattle_Ing") return true;
    return false;
  };
  // Sunday comes first to show that the prompt does appear at this hour, so its absence on Monday
  // is due to the day.
  EXPECT_TRUE(invites(7));
  EXPECT_FALSE(invites(1)) << "on Mondays the house is dark";
}

}  // namespace
}  // namespace qel
