/*
 * Plays a game client through an evening of fights by tapping what a player would tap, and checks
 * both the texts on screen and the state that RuxFightSystem holds. Each test starts its own
 * client from grown() and moves its clock with until(), so the times in a test follow the order of
 * the evening. A tap needs the view that the step before it left open, and the run() or wait()
 * behind it gives the answer time to arrive before the next check.
 */
#include "legs/TimeUtil.h"
#include "protocol/ruxfight.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/ruxfight/api.h"
#include "support/Look.h"

namespace qel {
namespace {

// H014 and H009 have to stay in this list, because later taps name them. The gold is well above
// the stake of 20,000 that the first test puts on a bet.
NewPlayer grown() {
  NewPlayer player;
  player.with("player.level", 40);
  for (const char* id : {"H002", "H014", "H009", "H011", "H015", "H026", "H019", "H016"})
    player.with(std::string("player.develop.heroes.") + id, Value::map({{"level", 40}, {"star", 3}, {"quality", 40}}));
  return player.with("player.bag.IR_Gold.count", 100000).with("player.bag.IR_Diamond.count", 500);
}

// Goes forward only: a time already past today is taken as tomorrow's. From 19:44:00 to 05:00:10
// the difference is 18010 - 71040 = -53030, and adding a day makes 33370 seconds. The second
// remainder brings differences that were not negative back below one day, so asking for the
// present time moves the clock by nothing.
void until(TestClient& ann, std::string_view time) {
  const auto& clock = ann.client().world().get<TimeUtil>();
  const std::int64_t day = TimeUtil::kDaySeconds, now = clock.now() + clock.getRemoteZoneDiff();
  ann.clock().advance(static_cast<double>(((TimeUtil::getSecByString(time) - now) % day + day) % day));
  ann.run(4);
}

TEST(RuxFightScreens, AnEveningAsWhoeverPlaysSeesIt) {
  TestClient ann{grown()};
  const auto& system = ann.client().get<RuxFightSystem>();
  until(ann, "12:00:00");
  EXPECT_TRUE(system.hasRedPoint());
  ann.open(kArenaEntranceView).run(1.5);
  look(ann, "hub.png");
  ann.tap("main.scrollview.ruxfight").wait("RuxFightMainView").run(1);
  look(ann, "list.png");

  ann.tap("Bets").run(2);
  EXPECT_FALSE(system.isBettingFinished());
  look(ann, "bets.png");
  ann.tap("button_small").run(1);
  EXPECT_FALSE(system.isBettingFinished()) << "20,000 Sequins are asked for first";
  ann.tap("OK").run(2);
  EXPECT_TRUE(system.isBettingFinished());
  EXPECT_FALSE(ann.shows("button_small")) << "one bet a day";
  look(ann, "bet.png");

  ann.tap("btn_back").wait("RuxFightMainView").run(1).tap("Sign me up").run(2);
  EXPECT_FALSE(system.hasRedPoint());
  look(ann, "listed.png");
  ann.tap("Who plays when?").run(2);
  const std::string before = system.getRuxFight().getTeam(1)->heroes.front().id;
  look(ann, "heroes.png");
  EXPECT_EQ(ann.text("main.who"), "Round 1: who plays?");
  ann.tap("Finals").run(1);
  look(ann, "finals.png");
  EXPECT_EQ(ann.text("main.who"), "Last eight: who plays?");
  ann.tap("Ten rounds").run(1);
  // Whichever of the two is not in front gets the tap, so the team really has to change. The id in
  // before is a copy and outlives the new team.
  ann.tap(before == "H014" ? "H009" : "H014").run(2);
  EXPECT_NE(system.getRuxFight().getTeam(1)->heroes.front().id, before) << "the other takes the first round";
  ann.tap("btn_auto").run(1).tap("Cancel").run(1);
  EXPECT_EQ(ann.sent(protocol::ruxfight::kAutoTeamUp).size(), 0u) << "nobody undoes the own choice unasked";
  ann.tap("btn_auto").run(1).tap("OK").run(1);
  EXPECT_EQ(ann.sent(protocol::ruxfight::kAutoTeamUp).size(), 1u);
  ann.tap("btn_close").run(1);

  until(ann, "19:02:00");
  EXPECT_EQ(system.getRuxFight().getRound(), 2);
  look(ann, "stage.png");
  // Tapping the lamp is what collects the box of round 1; -1 is how the state marks a box already
  // taken.
  ann.tap("main.lamps.round_1").run(2);
  EXPECT_EQ(system.getRuxFight().getRivalInfoByRound(1)->rewardState, -1) << "the box on the lamp";
  look(ann, "box.png");
  ann.tap("main.btn_ok").run(1).tap("Results").run(2);
  look(ann, "results.png");
  until(ann, "19:03:20");
  EXPECT_TRUE(ann.shows("Round 2 is on"));
  look(ann, "flaps.png");
  until(ann, "19:04:10");
  ann.tap("btn_back").run(1).tap("My fights").run(1);
  look(ann, "fights.png");
  ann.tap("btn_play").run(3);
  look(ann, "fight.png");
}

/// Whoever watches a fight to its end, or looks away, finds the round that is on by then.
TEST(RuxFightScreens, TheEveningGoesOnForWhoComesBack) {
  TestClient ann{grown()};
  const auto& system = ann.client().get<RuxFightSystem>();
  until(ann, "12:00:00");
  ann.client().get<RuxFightSystem>().tryEnter();
  ann.wait("RuxFightMainView").run(1).tap("Sign me up").run(2);
  until(ann, "19:00:10");
  ASSERT_EQ(system.getRuxFight().getRound(), 1);
  look(ann, "watch.png");
  ann.tap("button_embattle").run(3);
  EXPECT_EQ(ann.viewName(), "ruxPlayer") << "the stage shows its own fight";
  ann.open(kRuxFightMainView, {}).run(1);
  look(ann, "watched.png");
  EXPECT_TRUE(ann.text("main.clock.winner").ends_with(" won")) << "though the round still lasts";
  EXPECT_FALSE(ann.shows("Watch"));
  // Ten minutes pass without the client running, so the reopened view has to catch up by itself.
  // The check asks for a round above 2 and leaves the exact one open.
  ann.clock().advance(600);
  ann.open(kRuxFightMainView, {}).run(6);
  EXPECT_GT(system.getRuxFight().getRound(), 2);
}

/// Nobody is told to change who can't be changed for anybody better.
TEST(RuxFightScreens, AdviceAgainstAStrongRivalCanBeFollowed) {
  TestClient ann{grown()};
  auto& system = ann.client().get<RuxFightSystem>();
  until(ann, "12:00:00");
  system.tryEnter();
  ann.wait("RuxFightMainView").run(1).tap("Sign me up").run(2);
  // Every rival is a strong one.
  ann.client().world().config().setField("ConfigValue", "RUX_WarningGap", "content", -1000);
  until(ann, "19:02:00");
  const std::vector<std::string> heroes = system.getOwnHeroIds();
  const int round = system.getRuxFight().getRound();
  // The weakest hero goes first, then the best. With heroes.back() on the team both the system and
  // the text must warn; with heroes.front() both must be silent, although the rival still counts
  // as strong.
  for (const bool best : {false, true}) {
    system.requestTeamUp({{std::to_string(round), {best ? heroes.front() : heroes.back()}}});
    ann.run(2);
    EXPECT_EQ(system.couldSendBetter(), !best);
    EXPECT_EQ(ann.text("main.danger") == "Strong! Send somebody better.", !best);
    look(ann, best ? "danger-best.png" : "danger.png");
  }
}

/// Each answer shows the heroes anew, and the next tap must still count once.
TEST(RuxFightScreens, ATapOnAHeroSendsOneTeam) {
  TestClient ann{grown()};
  const auto& system = ann.client().get<RuxFightSystem>();
  until(ann, "12:00:00");
  ann.client().get<RuxFightSystem>().tryEnter();
  ann.wait("RuxFightMainView").run(1).tap("Sign me up").run(2).tap("Who plays when?").run(2);
  std::size_t taps = 0;
  for (const char* hero : {"H014", "H009", "H014", "H009", "H014", "H009"}) {
    // Only the first name can be skipped, when H014 already leads; after that the names alternate
    // and each one is a change. That makes five or six taps, hence the lower bound at the end.
    if (system.getRuxFight().getTeam(1)->heroes.front().id == hero) continue;
    ann.tap(hero).run(1);
    EXPECT_EQ(system.getRuxFight().getTeam(1)->heroes.front().id, hero);
    EXPECT_EQ(ann.sent(protocol::ruxfight::kTeamUp).size(), ++taps);
  }
  EXPECT_GE(taps, 5u);
}

// Ann never signs up here, yet the finals, the winners and the highlights must open for her.
TEST(RuxFightScreens, TheLastEightAreSeenByEverybody) {
  TestClient ann{grown()};
  const auto& system = ann.client().get<RuxFightSystem>();
  until(ann, "19:29:00");
  ann.client().get<RuxFightSystem>().tryEnter();
  ann.wait("RuxFightMainView").run(1);
  EXPECT_TRUE(system.isActive());
  look(ann, "eight.png");
  until(ann, "19:32:20");
  EXPECT_EQ(system.getCurRoundTimeStatus(), RuxTimeStatus::kFighting);
  look(ann, "eightFighting.png");
  until(ann, "19:38:45");
  EXPECT_EQ(system.getRuxFight().getRound(), 13) << "the screen has asked anew";
  look(ann, "final.png");
  ann.tap("main.player1_1").run(2);
  look(ann, "who.png");
  ann.tap("btn_close").run(1);

  until(ann, "19:44:00");
  EXPECT_EQ(system.getRuxFight().getStatus(), RuxStatus::kShow);
  look(ann, "winners.png");
  ann.tap("Highlights").run(2);
  look(ann, "highlights.png");
  ann.tap("btn_watch").run(3);
  EXPECT_EQ(ann.viewName(), "ruxPlayer");
  EXPECT_EQ(system.getRuxFightReport().getWatchTourList().size(), 1u);
  look(ann, "highlight.png");

  until(ann, "05:00:10");
  EXPECT_EQ(system.getRuxFight().getStatus(), RuxStatus::kNotOpen);
}

TEST(RuxFightScreens, TheHighlightsGoWithTheirDay) {
  TestClient ann{grown()};
  until(ann, "19:44:00");
  ann.client().get<RuxFightSystem>().tryEnter();
  ann.wait("RuxFightMainView").run(1).tap("Highlights").run(2);
  // Without a highlight on screen the check after 05:00 would prove nothing, so the test stops
  // here. Nothing is tapped afterwards: the view has to close by itself.
  ASSERT_TRUE(ann.shows("btn_watch"));
  until(ann, "05:00:10");
  EXPECT_EQ(ann.viewName(), "RuxFightMainView") << "there is nothing left to watch";
}

}  // namespace
}  // namespace qel
