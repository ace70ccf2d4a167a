/*
 * Plays the arena through its screens as a player would, on a client with a server of its own, and
 * compares what is shown with the requests sent and the data kept. Tests enter through the hub and
 * tap their way on from there. Time is moved by the clock, so fights, days and whole seasons pass
 * within one test. Some tests set the player's data directly to reach a state quickly, and others
 * let a second client join the same server as a rival.
 */
#include <algorithm>
#include <cstdlib>

#include "app/Monkey.h"
#include "common/Json.h"
#include "protocol/arena.h"
#include "protocol/develop.h"
#include "protocol/playerinfo.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/arena/controller/ArenaSystem.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/utils/Audio.h"
#include "support/Look.h"

namespace qel {
namespace {

using namespace protocol::arena;

/// Some weeks into the game, with a company of her own.
NewPlayer grown(int level) {
  NewPlayer player;
  player.with("player.level", level);
  for (const char* id : {"H002", "H014", "H009", "H011", "H015", "H026", "H019", "H016"})
    player.with(std::string("player.develop.heroes.") + id,
                Value::map({{"level", level}, {"star", 3}, {"quality", 40}}));
  // Six of the eight heroes fill the places of the main team. H019 and H016 stay free, and the
  // test of two teams needs such a hero for its second team.
  player.with("player.teams.MAIN", parseJson(R"({"waves": [{"1": "H014", "2": "H011", "3": "H026", "4": "H002",
      "5": "H009", "6": "H015"}], "sub": {}})")
                                       .value);
  return player;
}

TEST(ArenaScreens, AnEveningOfContests) {
  TestClient ann{grown(54).with("player.bag.IR_Diamond.count", 500)};
  ann.open(kArenaEntranceView).run(1.5);
  look(ann, "hub.png");
  ann.tap("main.scrollview.arena").wait("ArenaView").run(2);
  look(ann, "arena.png");
  const ArenaSystem& arena = ann.client().get<ArenaSystem>();
  // The rank is kept as a number of its own, because the data behind arena is renewed after the
  // fight.
  const int before = arena.getData().rank;
  ann.tap("edges.bottom.fight.btn_fight").run(3);
  ASSERT_EQ(ann.sent(kChallenge).size(), 1u) << ::testing::PrintToString(ann.texts());
  // The fight plays until one of the two buttons of the result appears: Once more after a defeat,
  // On we go after a victory. The test accepts either, and the limit of 240 rounds ends the wait
  // if neither comes.
  for (int i = 0; i < 240 && !ann.shows("Once more") && !ann.shows("On we go"); ++i) ann.run(1);
  ann.run(2);
  look(ann, "result.png");
  const bool won = ann.shows("On we go");
  ann.tap(won ? "On we go" : "Leave").wait("ArenaView").run(2);
  // A smaller number is a better rank. It must improve after a victory and only then.
  EXPECT_EQ(arena.getData().rank < before, won);
  look(ann, "arena-after.png");
  ann.tap("edges.btn_report").run(1.5);
  look(ann, "reports.png");
  ann.tap("Best today").run(1);
  look(ann, "reports-great.png");
  EXPECT_TRUE(ann.shows(" won, just now")) << ::testing::PrintToString(ann.texts());
  ann.tap("main.btn_close").run(1);
  ann.tap("edges.btn_reward").run(1.5);
  look(ann, "prizes.png");
  ann.tap("Claim all").run(2);
  EXPECT_FALSE(ann.sent(kGetAllScoreReward).empty());
  ann.tap("main.btn_ok").run(1).tap("btn_back").wait("ArenaView").run(1);
  // Also after a fight, which had left the house.
  ann.tap("btn_back").wait("ArenaEntranceView");
}

TEST(ArenaScreens, NobodyWalksUnwarnedIntoAFightThatIsLost) {
  // High in level but without the company that grown adds, so the rivals are far too strong.
  TestClient ann{newPlayer().with("player.level", 54)};
  ann.open(kArenaEntranceView).run(1).tap("main.scrollview.arena").wait("ArenaView").run(2);
  const ArenaSystem& arena = ann.client().get<ArenaSystem>();
  // The strength before any training, for the comparison at the end of the test.
  const double weak = arena.getData().own.combat;
  const auto fight = [&ann] { ann.tap("edges.bottom.fight.btn_fight").run(1); };
  // The first attempt is given up at the warning and must send nothing. The second one is
  // confirmed and sends exactly one challenge.
  fight();
  look(ann, "hopeless.png");
  EXPECT_TRUE(ann.shows("You can hardly win that")) << ::testing::PrintToString(ann.texts());
  ann.tap("close_btn").run(1);
  EXPECT_TRUE(ann.sent(kChallenge).empty());
  fight();
  ann.tap("ok_btn").wait("This fight plays by itself");
  EXPECT_EQ(ann.sent(kChallenge).size(), 1u);
  look(ann, "plays-itself.png");
  for (int i = 0; i < 240 && !ann.shows("Once more"); ++i) ann.run(1);
  ann.run(2).tap("Once more").run(1);
  look(ann, "once-more.png");
  EXPECT_TRUE(ann.sent(kArenaRevenge).empty()) << "asks first";
  ann.tap("close_btn").run(1);

  // Meanwhile they grow.
  ann.player().set("player.develop.heroes.H014.level", 54);
  // On the way back to the arena the screen must take in the new strength, without the player
  // having to open it afresh.
  ann.run(0.1).tap("edges.btn_back").wait("ArenaView").run(2);
  EXPECT_GT(arena.getData().own.combat, weak);
}

/// The server gives them one by one; the player taps once and sees one sum.
TEST(ArenaScreens, AllPrizesOfASeasonAreTakenAtOnce) {
  TestClient ann{grown(54)};
  ann.open(kArenaEntranceView).run(1).tap("main.scrollview.arena").wait("ArenaView").run(1);
  // The best rank decides which prizes of the season are open. With 400, the steps at 1000, 700
  // and 400 have been reached.
  ann.player().set("player.arena.best", 400);
  ann.run(1).tap("edges.btn_reward").run(1).tap("Season").run(1).tap("main.head.btn_all").run(2);
  EXPECT_EQ(ann.sent(kGetRankReward).size(), 3u) << "1000, 700 and 400";
  EXPECT_EQ(ann.player().at("player.arena.steps").size(), 3u);
  // The three prizes together make 350, and the player must see this sum and not three single
  // amounts.
  EXPECT_EQ(ann.player().at("player.bag.IR_Arena.count").integer(), 350);
  EXPECT_TRUE(ann.shows("350")) << ::testing::PrintToString(ann.texts());
}

TEST(ArenaScreens, WhatWasGivenBeforeARefusalIsShown) {
  TestClient ann{grown(54)};
  ann.open(kArenaEntranceView).run(1).tap("main.scrollview.arena").wait("ArenaView").run(1);
  ann.player().set("player.arena.best", 400);
  int asked = 0;
  // Listens to the requests as they reach the server. At the second prize the best rank is made
  // worse, to 5000, so that this step no longer counts as reached and the server refuses it.
  const Connection refuses = ann.server().asked().connect([&](const PlayerData&, int opcode, const Value&) {
    if (opcode == kGetRankReward.opcode && ++asked == 2) ann.player().set("player.arena.best", 5000);
  });
  ann.run(1).tap("edges.btn_reward").run(1).tap("Season").run(1).tap("main.head.btn_all").run(2);
  // The client stops at the refusal and does not ask for the third prize.
  EXPECT_EQ(asked, 2);
  ASSERT_EQ(ann.player().at("player.arena.steps").size(), 1u);
  EXPECT_EQ(ann.viewName(), "getRewardView");
  // The first prize has been paid all the same, so the reward window must open and show just that
  // amount.
  EXPECT_TRUE(ann.shows(ann.player().at("player.bag.IR_Arena.count").text()));
}

TEST(ArenaScreens, NewcomersAreToldWhatAClimbBringsAndWhereHeroesComeFrom) {
  // A single hero and one stage passed: enough to enter the arena, but a reason to say where more
  // heroes can be found.
  NewPlayer few;
  few.with("player.level", 30)
      .with("player.stages.M01.points.M01P02.isPass", true)
      .with("player.develop.heroes.H002", Value::map({{"level", 30}}));
  TestClient ann{few};
  ann.open(kArenaEntranceView).run(1).tap("main.scrollview.arena").wait("ArenaView").run(1);
  look(ann, "arena-newcomer.png");
  EXPECT_TRUE(ann.shows("Every climb pays")) << ::testing::PrintToString(ann.texts());
  ann.tap("btn_cast").wait("recruitHeroView").run(1);
  ann.tap("btn_back").wait("ArenaView").run(1);
  EXPECT_FALSE(ann.shows("Every climb pays")) << "once";
}

TEST(ArenaScreens, APuppetAndSomeWordsStandForThePlayer) {
  TestClient ann{grown(30)};
  ann.open(kArenaEntranceView).run(1).tap("main.scrollview.arena").wait("ArenaView").run(1);
  ann.tap("main.steps.me").run(1.5);
  look(ann, "image.png");
  ann.tap("Change").run(1);
  look(ann, "words.png");
  ann.tap("words").type("Mind the hat.").tap("Say it").run(1);
  // The words must have reached the player's data on the server, and not only the screen.
  EXPECT_EQ(ann.player().at("player.arena.declareText").text(), "Mind the hat.");
  EXPECT_TRUE(ann.shows("Mind the hat."));
}

TEST(ArenaScreens, ACampIsChosenInTheHub) {
  TestClient ann{grown(45)};
  ann.open(kArenaEntranceView).run(1).tap("Your camp").run(1.5);
  look(ann, "camps.png");
  ann.tap("Tolveks").run(1).tap("Join").run(1.5);
  EXPECT_EQ(ann.player().at("player.groupId").text(), "Group_3");
  ann.tap("main.scrollview.groupArena").wait("ArenaView").run(2);
  look(ann, "camp-arena.png");
  EXPECT_TRUE(ann.shows("Camp Arena"));
  ann.tap("edges.btn_rank").run(2);
  look(ann, "camp-rank.png");
  ann.tap("main.best.rank_1").run(1);
  ASSERT_FALSE(ann.sent(protocol::playerinfo::kPlayerInfo).empty());
  // The card was opened from the list of the camp arena, so the request has to ask for the team
  // used there and not for the one of the ordinary arena.
  EXPECT_EQ(ann.sent(protocol::playerinfo::kPlayerInfo).back()["showType"].text(), "groupArena") << "with that team";
}

/// The seventh season takes two teams, which share the company.
TEST(ArenaScreens, ASeasonOfTwoTeamsIsLinedUp) {
  TestClient ann{grown(50).with("player.level", 50)};
  ann.open(kArenaEntranceView).run(1).tap("main.scrollview.arena").wait("ArenaView").run(1);
  ann.open(kArenaEntranceView);
  // A season takes eight days, seven of contests and one of rest. Six of them are 48 days, which
  // leads to the start of the seventh.
  ann.clock().advance(6 * 8 * 86400);
  ann.run(2).tap("main.scrollview.arena").wait("ArenaView").run(2);
  ASSERT_EQ(ann.client().get<ArenaSystem>().getData().season.id, "AS_7");
  look(ann, "two-teams.png");
  const ArenaReport::Side& rival = ann.client().get<ArenaSystem>().getData().rivals.front();
  // Asks the server directly, past the screens, so that its answers can be compared with what the
  // client holds.
  const auto ask = [&](int opcode, const Value& params) {
    return ann.server().request(ann.client().roleId(), opcode, params);
  };
  const Value card =
      ask(protocol::playerinfo::kPlayerInfo, Value::map({{"rid", rival.rid}, {"showType", "arena"}}))["data"]["team"];
  // Two teams of six heroes each.
  ASSERT_EQ(card.size(), 12u);
  ASSERT_EQ(rival.heroes.size(), 12u);
  for (std::size_t i = 0; i < card.size(); ++i) {
    EXPECT_EQ(card.at(i)["id"].text(), rival.heroes[i].id) << "the card shows who will fight";
    // The page of a single hero must name the same strength as the card, or the two would
    // contradict each other.
    const Value hero = ask(protocol::playerinfo::kPlayerHero,
                           Value::map({{"rid", rival.rid}, {"heroId", card.at(i)["id"]}, {"type", "arena"}}));
    EXPECT_EQ(hero["data"]["combat"].number(), card.at(i)["combat"].number());
  }
  ann.client().world().dispatch(EVT_SHOW_PLAYER_INFO, {rival.rid, "arena", {}});
  ann.run(4);
  look(ann, "two-teams-card.png");
  ann.tap("main.btn_close").run(1);
  ann.tap("I'll do it").wait("TeamEmbattleMainView").run(1);
  EXPECT_FALSE(ann.client().get<ArenaSystem>().hasArenaTips()) << "it is said once";
  ann.tap("Team 2").run(1);
  look(ann, "two-teams-editor.png");
  // H016 is not in the main team. As both teams draw on one company, the second needs a hero who
  // is still free.
  ann.tap("hero_H016").tap("btn_save").run(1).tap("btn_back").wait("ArenaView").run(1);
  const Value& saved = ann.player().at("player.teams.ARENA");
  EXPECT_EQ(saved["waves"].size(), 2u) << ::testing::PrintToString(ann.texts());
  ann.tap("edges.bottom.fight.btn_fight").run(3);
  for (int i = 0; i < 400 && !ann.shows("Once more") && !ann.shows("On we go"); ++i) ann.run(1);
  ann.run(2);
  look(ann, "two-teams-result.png");
}

TEST(ArenaScreens, WhoeverWasAttackedWatchesItFromTheLeft) {
  TestClient ann{grown(30).with("player.nickname", "Ann")};
  // Bob plays on Ann's server with an account of his own, and at level 54 he is clearly the
  // stronger one.
  TestClient bob{grown(54).with("player.nickname", "Bob"), {.account = "bob", .beside = &ann}};
  // Who comes second stands right below.
  for (TestClient* one : {&ann, &bob})
    one->open(kArenaEntranceView).run(1).tap("main.scrollview.arena").wait("ArenaView").run(1);
  // Bob entered after Ann and stands right below her, so she is the last of the rivals above him.
  // The tap on enemy_2 relies on this.
  ASSERT_EQ(bob.client().get<ArenaSystem>().getData().rivals.back().rid, ann.client().roleId());
  bob.tap("main.steps.enemy_2").tap("edges.bottom.fight.btn_fight").run(1);
  ann.run(1).tap("edges.btn_report").run(1);
  look(ann, "attacked.png");
  EXPECT_TRUE(ann.shows("Fight back"));
  // The title names the defender first, since Ann watches the fight from her own side.
  ann.tap("Watch").wait("Ann – Bob");
  look(ann, "defence.png");
}

TEST(ArenaScreens, ALossIsNewUntilItWasWatchedOrTheListWasLeft) {
  TestClient ann{grown(30).with("player.nickname", "Ann")};
  const auto enter = [](TestClient& who) {
    who.open(kArenaEntranceView).run(1).tap("main.scrollview.arena").wait("ArenaView").run(1);
  };
  enter(ann);
  // Each attacker is gone at the end of the round, but the fight stays on Ann's server as a
  // report. That makes two losses.
  for (const char* account : {"bob", "carol"}) {
    TestClient stronger{grown(54), {.account = account, .beside = &ann}};
    enter(stronger);
    ASSERT_EQ(stronger.client().get<ArenaSystem>().getData().rivals.back().rid, ann.client().roleId());
    stronger.tap("main.steps.enemy_2").tap("edges.bottom.fight.btn_fight").run(1);
  }
  // A reference to the living list and not a count, so the checks below see each change.
  const auto& marked = ann.client().get<ArenaSystem>().newReports;
  ann.run(1).tap("edges.btn_report").run(1);
  EXPECT_EQ(marked.size(), 2u);
  ann.tap("Watch").wait("battlePlayer").run(1);
  // The cast to a reference throws if the fight is not on top, so a wrong screen ends the test
  // here.
  dynamic_cast<BattleScreen&>(*ann.client().scene().topView()).leave();
  ann.run(4);
  EXPECT_TRUE(ann.shows("Fight back")) << "back in the list";
  // Watching one report has taken the mark from that one only. Closing the list then takes it from
  // the other, although it was never watched.
  EXPECT_EQ(marked.size(), 1u);
  ann.tap("main.btn_close").run(1).tap("edges.btn_report").run(1);
  EXPECT_EQ(marked.size(), 0u);
}

/// Who is much stronger need not watch.
TEST(ArenaScreens, ASweepLeavesTheMusicAsItWas) {
  TestClient ann{grown(60)};
  // Where screens have music.
  ann.client().switchScene("mainScene", Route::to(kArenaEntranceView));
  ann.run(1).tap("main.scrollview.arena").wait("ArenaView").run(1);
  const std::string music = ann.client().get<Audio>().currentMusic();
  ASSERT_FALSE(music.empty());
  ann.tap("Sweep").run(1).tap("Just the one").run(2);
  look(ann, "sweep.png");
  // The sweep has music of its own, and leaving its result must bring back the piece that played
  // before.
  EXPECT_NE(ann.client().get<Audio>().currentMusic(), music);
  ann.tap("On we go").run(1);
  EXPECT_EQ(ann.client().get<Audio>().currentMusic(), music);
}

/// All can be swept by her, but there is no way up any more; and on the podium she stands among those who are cheered.
TEST(ArenaScreens, TheFirstOfAllHasNobodyAbove) {
  TestClient ann{grown(60).with("player.arena.times", 9)};
  ann.open(kArenaEntranceView).run(1).tap("main.scrollview.arena").wait("ArenaView").run(1);
  const ArenaSystem& arena = ann.client().get<ArenaSystem>();
  EXPECT_TRUE(arena.canWipeUpwards());
  ann.tap("Sweep").run(1);
  EXPECT_TRUE(ann.shows("Just the one"));
  ann.tap("Everybody").run(2).tap("On we go").run(1);
  // Each round refills the attempts, sweeps upwards on the server and fetches the new ranks, until
  // nobody is left above. The limit of 30 rounds makes a climb that never ends fail at the check
  // after the loop.
  for (int i = 0; i < 30 && arena.canWipeUpwards(); ++i) {
    ann.player().set("player.arena.times", 9);
    ann.server().request(ann.client().roleId(), kGetAllOnekeyStronger, Value::map());
    ann.client().get<ArenaSystem>().requestArenaData();
    ann.run(0.5);
  }
  ASSERT_FALSE(arena.canWipeUpwards());
  // The attempts are filled once more, so that the refusal cannot come from having none left.
  ann.player().set("player.arena.times", 9);
  EXPECT_NE(ann.server().request(ann.client().roleId(), kGetAllOnekeyStronger, Value::map())["resCode"].integer(), 0);
  const auto& rivals = arena.getData().rivals;
  // Rivals below her can still be swept, which is why the button must not vanish altogether at the
  // top.
  const auto weak = std::ranges::find_if(rivals, [&](const auto& one) { return arena.canWipe(one); });
  ASSERT_NE(weak, rivals.end());
  look(ann, "sweep-top.png");
  // Which of the six places holds a rival she can sweep is not fixed, so they are tapped in turn
  // until the button appears.
  for (int i = 1; i <= 6 && !ann.shows("Sweep"); ++i) ann.tap("main.steps.enemy_" + std::to_string(i)).run(0.5);
  ann.tap("Sweep").run(1);
  // With no way up there is nothing to choose between, and the sweep starts without asking.
  EXPECT_FALSE(ann.shows("Just the one"));
  EXPECT_EQ(ann.sent(kArenaWipe).size(), 1u);

  ann.tap("On we go").run(1);
  // After seven days the season is over and the podium takes the place of the contests.
  ann.clock().advance(7 * 86400);
  ann.run(4).tap("main.btn_ok").run(2);
  look(ann, "podium-own.png");
  ann.tap("main.rest.best.best_1").run(1);
  EXPECT_EQ(ann.sent(kArenaWorship).size(), 0u) << "nobody bows to herself";
  ann.tap("main.rest.best.best_2").run(1);
  EXPECT_EQ(ann.sent(kArenaWorship).size(), 1u);
  look(ann, "podium-bowed.png");
}

TEST(ArenaScreens, ASeasonTurnsWhileThePlayerLooksOn) {
  TestClient ann{grown(54).with("player.arena.paid", 9)};
  ann.open(kArenaEntranceView).run(1).tap("main.scrollview.arena").wait("ArenaView").run(1);
  ann.tap("Sweep").run(1).tap("Just the one").run(2).tap("On we go").run(1);
  // The season ends while the arena is open. The screen has to notice this by itself, as nothing
  // is tapped or reopened before the check.
  ann.clock().advance(7 * 86400);
  ann.run(4);
  EXPECT_TRUE(ann.shows("Season over")) << ::testing::PrintToString(ann.texts());
  ann.tap("main.btn_ok").run(2).tap("edges.btn_report").run(1);
  look(ann, "rest-reports.png");
  EXPECT_FALSE(ann.shows("Fight back"));
  ann.tap("main.btn_close").run(1).tap("btn_back").wait("ArenaEntranceView").run(2);
  look(ann, "rest-hub.png");
  EXPECT_TRUE(ann.shows("Between seasons"));
  // The day of rest is over, and the hub must open its doors again while it is being looked at.
  ann.clock().advance(86400);
  ann.run(2);
  EXPECT_FALSE(ann.shows("Between seasons")) << "the doors follow the day";
}

TEST(ArenaScreens, BetweenSeasonsTheFirstThreeStandOnAPodium) {
  TestClient ann{grown(30)};
  ann.open(kArenaEntranceView).run(1).tap("main.scrollview.arena").wait("ArenaView").run(1);
  ann.tap("edges.bottom.fight.btn_fight").run(3);
  for (int i = 0; i < 240 && !ann.shows("Once more") && !ann.shows("On we go"); ++i) ann.run(1);
  ann.run(2);
  // The season ends while the result of the fight is still on the screen. The way back must lead
  // to the closing of the season and then to the podium, where no fight can be started.
  ann.clock().advance(7 * 86400);
  ann.run(2).tap("edges.btn_back").wait("ArenaView").run(2);
  look(ann, "season-over.png");
  EXPECT_TRUE(ann.shows("Season over")) << ::testing::PrintToString(ann.texts());
  ann.tap("main.btn_ok").run(2);
  look(ann, "rest.png");
  EXPECT_FALSE(ann.shows("edges.bottom.fight.btn_fight"));
}

/// Taps everywhere, also where nothing is ready yet, with the line breaking now and then.
TEST(ArenaScreens, BearImpatientHands) {
  // The environment can ask for more rounds than the usual two. Text that is not a number counts
  // as 0 with atoi, and then no round is played.
  const char* more = std::getenv("QEL_SEEDS");
  const int seeds = more ? std::atoi(more) : 2;
  for (int seed = 1; seed <= seeds; ++seed) {
    SCOPED_TRACE(seed);
    // Stands outside the try block, so that the handler can still name the last deed before the
    // failure.
    std::string last;
    TestClient ann{grown(48).with("player.groupId", "Group_2").with("player.bag.IR_Diamond.count", 5000)};
    try {
      ann.open(kArenaEntranceView).run(1);
      // Odd seeds play in the ordinary arena and even ones in the camp arena, so the usual two
      // rounds visit both. This is why the player already belongs to a camp.
      ann.tap(seed % 2 ? "main.scrollview.arena" : "main.scrollview.groupArena").wait("ArenaView").run(1);
      Monkey monkey(ann.hand(), static_cast<std::uint64_t>(seed), [&last](const std::string& deed) { last = deed; });
      monkey.play(30);
      // The first half is played with the connection whole, and the second begins right after it
      // broke.
      ann.breakConnection();
      monkey.play(30);
    } catch (const std::exception& error) {
      ADD_FAILURE() << "after \"" << last << "\": " << error.what();
    }
  }
}

}  // namespace
}  // namespace qel
