/*
 * Plays through the arena's screens with a test client that taps, waits and reads the texts on
 * view. Each screen is handed to look under a file name once the client has had time to settle, so
 * the run calls between the taps matter as much as the taps. Checks are few and concern what was
 * sent, shown or stored. Each test starts with a new client and goes in through the arena
 * entrance.
 */
#include "common/Json.h"
#include "protocol/crossarena.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/crossarena/controller/CrossArenaSystem.h"
#include "support/Look.h"

namespace qel {
namespace {

using namespace protocol::crossarena;

// The level and the twelve heroes are those that the server tests use as well. The diamonds are
// there for what costs something on the way.
NewPlayer grown() {
  NewPlayer player;
  player.with("player.level", 54).with("player.bag.IR_Diamond.count", 500);
  for (const char* id :
       {"H002", "H014", "H009", "H011", "H015", "H026", "H019", "H016", "H007", "H008", "H012", "H035"})
    player.with(std::string("player.develop.heroes.") + id, Value::map({{"level", 54}, {"star", 4}, {"quality", 44}}));
  return player;
}

void seeFight(TestClient& client) {
  client.run(12).tap("Skip");
  // How long a fight's end takes isn't fixed, so this waits for one of the two buttons, but for 60
  // steps at most. A fight that hangs then fails in the calling test and doesn't run forever.
  for (int i = 0; i < 60 && !client.shows("Once more") && !client.shows("On we go"); ++i) client.run(1);
  client.run(2);
}

TEST(CrossArenaScreens, AnEveningInTheHarbour) {
  TestClient ann{grown()};
  EXPECT_TRUE(ann.client().get<CrossArenaSystem>().hasRedPoint()) << "five tries, and never seen";
  ann.open(kArenaEntranceView).run(1);
  ann.tap("main.scrollview.crossArena").run(1);
  ann.wait("CrossArenaView").run(2);
  look(ann, "stage.png");
  // Three victories open the next grade. They are written straight into the player's data, so the
  // rivals on view are still the old ones until the button asks for others.
  ann.player().set("player.crossArena.winTimes", 3);
  ann.tap("edges.bottom.btn_change").run(1);
  look(ann, "stage-promotes.png");
  EXPECT_TRUE(ann.shows("Extra 2 will fight you"));
  ann.tap("edges.grade").run(1.5);
  look(ann, "rules.png");
  ann.tap("btn_close").run(1).tap("edges.bottom.rival").run(1.5);
  look(ann, "stage-rival.png");
  ann.tap("btn_close").run(1).tap("edges.bottom.fight.btn_fight").run(3);
  // Without a fight the remaining steps would make no sense, so the test stops here and lists the
  // texts that are on view.
  ASSERT_EQ(ann.sent(kEnterBattle).size(), 1u) << ::testing::PrintToString(ann.texts());
  seeFight(ann);
  look(ann, "stage-result.png");
  ann.tap("Compare").run(2);
  look(ann, "stage-compare.png");
  ann.tap("btn_close").run(1);
  // Which of the two buttons is shown depends on the fight, and the test must go on either way.
  ann.tap(ann.shows("On we go") ? "On we go" : "Leave").wait("CrossArenaView").run(2);
  ann.tap("edges.btn_rank").run(2);
  look(ann, "stage-ranking.png");
  ann.tap("main.best.rank_2").run(4);
  look(ann, "stage-card.png");
  ann.tap("main.btn_close").run(1);
  ann.tap("btn_back").run(1.5).tap("edges.btn_report").run(1.5);
  look(ann, "stage-reports.png");
  ann.tap("main.btn_close").run(1).tap("edges.btn_reward").run(1.5);
  look(ann, "stage-prizes.png");
  ann.tap("Claim all").run(2);
  EXPECT_FALSE(ann.sent(kAllScoreRewards).empty());
  ann.tap("Lovely").run(1).tap("Grades").run(1);
  look(ann, "stage-grades.png");
  ann.tap("Our town").run(1);
  look(ann, "stage-best.png");
  ann.tap("Places").run(1);
  look(ann, "stage-places.png");
}

TEST(CrossArenaScreens, OnlyALostPlaceIsMourned) {
  TestClient ann{grown()};
  ann.open(kArenaEntranceView).run(1).tap("main.scrollview.crossArena").wait("CrossArenaView").run(1);
  // A copy from before the messages, so that both cases below are measured against the same rank.
  const ArenaReport::Side own = ann.client().get<CrossArenaSystem>().getData().own;
  const auto beaten = [&](int rank) {
    ann.player().push(kPushRankChange, Value::map({{"stage", own.stage}, {"rankInStage", rank}}));
    ann.run(0.3);
    return ann.shows("Somebody beat your team. Look in Reports.");
  };
  // The case without a notice has to come first. A notice from the other one could still be on
  // view and be taken for its own.
  EXPECT_FALSE(beaten(own.rank)) << "the victor stood too far below to take it";
  EXPECT_TRUE(beaten(own.rank + 1));
}

TEST(CrossArenaScreens, BetweenSeasonsTheTownIsPaidAndTheBestAreCheered) {
  TestClient ann{grown()};
  ann.open(kArenaEntranceView).run(1).tap("main.scrollview.crossArena").wait("CrossArenaView").run(1);
  // A season is fought for seven days, and the eighth is the rest that this test needs. The client
  // has to run afterwards to notice that the time has changed.
  ann.clock().advance(7 * 86400);
  ann.run(2);
  look(ann, "stage-rest.png");
  ann.tap("main.rest.best.best_1").run(1.5);
  look(ann, "stage-cheer.png");
  ann.tap("btn_ok").run(2);
  // There are three cheers a day, and one has been used.
  EXPECT_EQ(ann.player().at("player.crossArena.boosts").integer(), 2);
  ann.tap("Claim for our town").run(2);
  look(ann, "stage-town.png");
  EXPECT_TRUE(ann.player().at("player.crossArena.town").present());
}

}  // namespace
}  // namespace qel
