/*
 * Checks the rankings from both ends: what the server puts into a list, and what the views show of
 * it and let a player do. Players come from grown(), and TestClients that share a server meet in
 * the same lists. Data written through player() changes the server's side, while client() reads
 * what has arrived, so a test runs the client for a while between the two. RankingAlone sends bare
 * requests instead and starts its server again from a file, to check what outlasts a restart.
 */
#include "qel/gameplay/rank/api.h"

#include <gtest/gtest.h>

#include "engine/widgets/TableView.h"
#include "legs/GameConfigs.h"
#include "protocol/myth.h"
#include "protocol/rank.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "server/TestServer.h"
#include "server/features/club/Clubs.h"
#include "server/features/rank/StageRecords.h"
#include "server/neighbours/Neighbours.h"
#include "support/DatabaseFile.h"
#include "support/TestClient.h"

namespace qel {
namespace {

using namespace protocol::rank;

NewPlayer grown(int level) {
  return newPlayer().with([level](PlayerData& player) {
    player.set("player.level", level);
    player.set("player.stages.M02.points.M02P06.isPass", true);
    for (const char* hero : {"H002", "H014", "H011", "H015", "H009", "H026"})
      player.set(std::string("player.develop.heroes.") + hero,
                 Value::map({{"level", level}, {"star", 1}, {"quality", 20}}));
  });
}

TEST(Ranking, ThePlaceChangesWhenAnotherPlayerBecomesStronger) {
  TestClient ann(grown(14), {.account = "ann"});
  TestClient bob(grown(13), {.account = "bob", .sharesServerOf = &ann});
  // Reads the place from the client's model, which the reply fills, so the client has to run
  // before it is looked at. The player's own record comes beside the rows asked for and needn't be
  // among the first 20.
  const auto rankOf = [](TestClient& who) {
    who.client().get<RankSystem>().requestRankData(kCombat, 1, 20);
    who.run(1);
    return who.client()
        .get<RankSystem>()
        .getRankModel()
        .getRankListByType(listKey(kCombat))
        ->getSelfRecord()
        ->getRank();
  };
  const int before = rankOf(ann);
  EXPECT_LT(before, rankOf(bob));
  bob.player().set("player.develop.heroes.H002.level", 30);
  // Ann asks first, while bob has sent nothing since he grew. She loses exactly one place, so the
  // server has to notice his new strength without his help.
  EXPECT_EQ(rankOf(ann), before + 1) << "while he looks at nothing";
  EXPECT_LT(rankOf(bob), before);
}

/// A server that runs only while the player is there.
class RankingAlone : public TestServer {
 protected:
  void play() { server->game().request(kAnn, kRequestPlayerInfo); }
  // Level 12 gives 1 star and quality 20. Level 90 gives 1 + 90 / 20 = 5 stars, by whole division,
  // and quality 40.
  void grow(int level) {
    change(kAnn, [&](PlayerData& ann) {
      ann.set("player.level", level);
      for (const char* hero : {"H002", "H014", "H011", "H015", "H009", "H026"})
        ann.set(std::string("player.develop.heroes.") + hero,
                Value::map({{"level", level}, {"star", 1 + level / 20}, {"quality", level < 50 ? 20 : 40}}));
    });
  }
  Value page() { return ask(kRankData, Value::map({{"type", int{kCombat}}, {"start", 1}, {"end", 3}}))["data"]; }
  static int number(const Value& row, const char* what) { return row[what].asInt(); }
};

// The days pass after the server has loaded the file and before the player's first request, so
// play() is what meets the new day. Another order would count the visit to the old one.
TEST_F(RankingAlone, TellsWhoMovedSinceYesterdayAndWhoLeadsForHowLong) {
  const std::string file = testing::TempDir() + "/alone.db";
  removeDatabase(file);
  start(file);
  play();
  grow(12);
  const int evening = number(page()["self"], "rank");
  start(file);
  clock.advance(86400);
  play();
  Value self = page()["self"];
  EXPECT_GT(number(self, "rank"), evening) << "the town has played, too";
  // The change is yesterday's place minus today's: falling from 40 to 45 gives -5, and climbing
  // gives a positive number.
  EXPECT_EQ(number(self, "changeNum"), evening - number(self, "rank"));
  grow(90);
  // The player comes a second time on the same day.
  start(file);
  play();
  // Level 90 puts the player first, hence evening - 1. The place of the evening before has to
  // survive the restart, and a second visit on the same day must not replace it.
  EXPECT_EQ(number(page()["self"], "changeNum"), evening - 1);
  EXPECT_EQ(number(page()["rows"].at(0), "retainsDay"), 0);
  for (const int days : {1, 3}) {
    start(file);
    // One day is added in the first round and two in the second, 3 in all. The day on which nobody
    // came counts for the leader, too.
    clock.advance((days == 1 ? 1 : 2) * 86400);
    play();
    EXPECT_EQ(number(page()["rows"].at(0), "retainsDay"), days);
    EXPECT_EQ(number(page()["self"], "changeNum"), 0);
  }
}

TEST(Ranking, ScrollsThroughAllPlacesAndKeepsThePlayersOwnInSight) {
  TestClient client(grown(14));
  client.open(kRankView).run(1);
  auto& rows = client.client().scene().topView()->view().child<TableView>("main.list.rows");
  EXPECT_EQ(rows.rows(), 20u);
  // Asking for the row after the last one loads more. The list ends at 997 rows, so the limit of
  // 998 is not reached and all 60 rounds run; those left over check that nothing is added beyond
  // the end. A longer list would stop the loop and fail below.
  for (int page = 0; page < 60 && rows.rows() < 998; ++page) {
    rows.showRow(static_cast<int>(rows.rows()), false);
    client.run(0.3);
  }
  // A ranking has a thousand places at most, and three of them are on the podium.
  EXPECT_EQ(rows.rows(), 997u);
  EXPECT_EQ(client.text("main.list.own.row.name"), "tester");
}

TEST(Ranking, OffersAPosterOfTheOwnPlaceUnlessThatIsSwitchedOff) {
  TestClient client(grown(14));
  EXPECT_TRUE(client.open(kRankView).run(1).shows("btn_poster"));
  client.client().world().get<GameConfigs>().set("closeRankShareButton", true);
  EXPECT_FALSE(client.open(kRankView).run(1).shows("btn_poster"));
}

TEST(Ranking, OneBowADayIsPaid) {
  TestClient client(grown(14));
  client.open(kRankView).run(1);
  const auto gold = [&] { return client.player().world().get<Bag>().count("IR_Gold"); };
  const std::int64_t before = gold();
  client.tap("Bow").run(1);
  EXPECT_EQ(gold(), before + 2000);
  client.tap("Bow").run(1);
  EXPECT_EQ(gold(), before + 2000);
  EXPECT_EQ(client.sent(kWorship).size(), 1u);
  auto& ranks = client.client().get<RankSystem>();
  EXPECT_FALSE(ranks.hasRedPointByRankType(kCombat));
  EXPECT_TRUE(ranks.hasRedPointByRankType(kBlockStar)) << "the other tab still shows its own";
  client.tap("btn_back").run(1);
  // Nobody has bowed in the other tab, but having opened the view today is enough to clear the
  // point as a whole.
  EXPECT_FALSE(ranks.hasRedPoint()) << "looked at today";
}

TEST(Ranking, ANewDayBringsNewBowsAndNewPlaces) {
  TestClient client(grown(14));
  client.open(kRankView).run(1);
  // Scrolling past the first 20 rows makes the client ask for more than one page, which must not
  // multiply the requests on the new day.
  client.client().scene().topView()->view().child<TableView>("main.list.rows").showRow(20, false);
  client.run(1);
  const auto waits = [&client] { return !client.hand().require("btn_bow").gray(); };
  client.tap("Bow").run(1);
  EXPECT_FALSE(waits());
  const std::size_t asked = client.sent(kRankData).size();
  client.clock().advance(86400);
  // No tap follows: the open view has to notice the new day itself, free the button and ask for
  // the list again.
  client.run(5);
  EXPECT_TRUE(waits());
  EXPECT_EQ(client.sent(kRankData).size(), asked + 1) << "once, also by whoever has scrolled down";
  EXPECT_TRUE(client.shows("1 d on top"));
  client.savePictureIfWanted("rank-days.png");
}

TEST(Ranking, TheLeaderOfTheMothMapCanBeBowedToAsWell) {
  TestClient ann(grown(40), {.account = "ann"});
  TestClient bob(grown(40), {.account = "bob", .sharesServerOf = &ann});
  bob.player().set(protocol::myth::mythPath("best.MM01.score"), 1e9);
  ann.client().get<RankSystem>().tryEnter({.tabType = 3});
  ann.run(2);
  EXPECT_EQ(ann.text("main.names.name_1.name"), "bob");
  ann.tap("main.names.name_1.btn_bow").run(1);
  EXPECT_EQ(ann.sent(kSubWorship).size(), 1u);
  EXPECT_EQ(ann.client().get<RankSystem>().getRankModel().list(kMythTotalRank).getLeaveWorshipNum(), 0);
}

TEST(Ranking, OfClubsShowsTheNamesOfTheClubs) {
  TestClient ann(grown(40));
  ann.client().get<RankSystem>().tryEnter({.tabType = 5});
  ann.run(2);
  auto& clubs = ann.server().get<Clubs>();
  const auto [level, first] = clubs.byLevel().front();
  EXPECT_EQ(ann.text("main.names.name_1.name"), clubs.nameOf(first));
  EXPECT_EQ(ann.text("main.names.name_1.value"), "Level " + std::to_string(level));
}

TEST(Ranking, OfBestHeroesShowsWhoTheyAre) {
  // H014 stands one level above the other five heroes, so it has to be the one in the player's own
  // row.
  TestClient ann(grown(30).with("player.develop.heroes.H014.level", 31));
  ann.client().get<RankSystem>().tryEnter({.tabType = 4});
  ann.run(2);
  EXPECT_EQ(ann.text("main.list.own.row.hero"), "Panko");
  const RankList& best = ann.client().get<RankSystem>().getRankModel().list(listKey(kHeroCombat));
  const std::string& onPodium = best.getRecordByRank(1)->getAvatarId();
  EXPECT_EQ(ann.text("main.names.name_1.hero"), testStrings().get(onPodium + "_Name"));
}

TEST(Ranking, OfTheArenaTellsThePowerThatACardAndAComparisonTell) {
  TestClient ann(grown(40));
  ann.client().get<RankSystem>().tryEnter({.tabType = 9});
  ann.run(2);
  const std::string power = ann.text("main.names.name_1.value");
  ann.tap("main.best.rank_1").run(1);
  EXPECT_EQ(ann.text("main.info.combat"), power);
  ann.tap("main.btn_compare").run(1);
  EXPECT_EQ(ann.text("main.other.combat"), power);
}

TEST(Ranking, OneTapBowsToAllAndRemovesTheRedPoint) {
  TestClient ann(grown(14), {.account = "ann"});
  // The same player logs in on another device.
  TestClient again({}, {.account = "ann", .sharesServerOf = &ann});
  again.run(1);
  EXPECT_TRUE(again.client().get<RankSystem>().hasRedPoint());
  const auto gold = [&] { return ann.player().world().get<Bag>().count("IR_Gold"); };
  const std::int64_t before = gold();
  again.open(kRankView).run(1).tap("Bow to all").run(1);
  // Two bows at the 2000 that a single one pays. Both clients stand for one player, so ann's bag
  // shows it.
  EXPECT_EQ(gold(), before + 4000);
  EXPECT_FALSE(again.client().get<RankSystem>().hasRedPoint());
  EXPECT_FALSE(again.shows("Bow to all"));
}

TEST(Ranking, OfAStagePointShowsTheQuickestPlayersFirst) {
  TestClient ann{newPlayer().with("player.level", 50), {.account = "ann"}};
  TestClient bob{newPlayer().with("player.level", 50), {.account = "xavier", .sharesServerOf = &ann}};
  auto& records = ann.server().get<StageRecords>();
  const auto won = [&](TestClient& who, int frames, std::size_t teams = 1) {
    const std::string& id = who.client().roleId();
    StageRecords::Fight fight;
    fight.frames = frames;
    fight.playerData = ann.server().get<Neighbours>().team(id, TeamType::kMain);
    records.noteVictory(who.player(), "H01P01", std::vector(teams, fight));
  };
  const auto order = [&] {
    const Value page = records.page(ann.player(), "H01P01", 1, 20);
    std::string names;
    for (const Value& row : page["rows"].items()) names += row["nickname"].text() + " ";
    return names;
  };
  const auto weakest = [&] {
    return records.page(ann.player(), "H01P01", 2, 2)["rows"].at(0)["lowestCombat"].number();
  };
  // Two teams with 450 frames each make 900, which puts ann behind bob's 600; his nickname is
  // xavier. Without adding up the teams she would lead.
  won(ann, 450, 2);
  won(bob, 600);
  EXPECT_EQ(order(), "xavier ann ");
  const double before = weakest();
  // 1200 frames are more than ann's 900, so her time stays. Her lowest power falls all the same:
  // two equal teams counted double, and one alone gives half.
  won(ann, 1200);
  EXPECT_EQ(order(), "xavier ann ") << "slower than before leaves the places";
  EXPECT_NEAR(weakest(), before / 2, 1) << "but the weakest team counts, however slow";
  won(ann, 300);
  EXPECT_EQ(order(), "ann xavier ");
  EXPECT_TRUE(records.replay("9999_1", "H01P01", "").isNull());
  ann.open(kStagePointRankView, {.stageType = "HARD", .pointId = "H01P01"}).run(1);
  // 300 frames are shown as 10 seconds, that is 30 frames a second.
  EXPECT_TRUE(ann.shows("10 s"));
  EXPECT_TRUE(ann.shows("Sun team"));
  ann.tap("btn_team2").run(1);
  EXPECT_EQ(ann.sent(kStageRankReport).back()["teamId"].text(), "moonTeam");
}

}  // namespace
}  // namespace qel
