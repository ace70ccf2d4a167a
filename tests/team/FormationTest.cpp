/*
 * Checks how a team is put together, first on the bare Formation and then through the team screen.
 * The Formation tests give limits for cells, members and bench, and read back places: positive
 * numbers are cells on the field, negative ones are places on the bench. The screen tests prepare
 * a player's data, open the view in a TestClient, tap or drag widgets by name, and compare what is
 * shown with the kEmbattle requests sent or with the saved teams.
 */
#include "qel/gameplay/team/Formation.h"

#include <gtest/gtest.h>

#include "engine/Stage.h"
#include "protocol/develop.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/stage/controller/PointSummary.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/gameplay/team/api.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

Team teamOf(Team::Places field, Team::Places bench = {}) {
  Team team;
  team.setWaves({std::move(field)});
  team.setSupport(std::move(bench));
  return team;
}

TEST(Formation, MovesSwapsAndKeepsItsLimits) {
  // Starts with three heroes where four may stand, so one more fits before the field counts as
  // full. Cell 4 is still free when e is refused, so the limit there is the number of members and
  // not of cells.
  Formation four(teamOf({{1, "a"}, {2, "b"}, {5, "c"}}), {.cells = 6, .members = 4, .bench = 1});
  EXPECT_TRUE(four.put("a", 2));
  EXPECT_EQ(four.at(1), "b") << "the two heroes change places";
  EXPECT_TRUE(four.put("d", 3));
  EXPECT_FALSE(four.put("e", 4)) << "the field is full";
  EXPECT_TRUE(four.put("e", 3)) << "but a new hero can replace one on the field";
  // Zero means that the hero has no place: e took cell 3 from d, who went out and not to the
  // bench.
  EXPECT_EQ(four.spotOf("d"), 0);
  EXPECT_TRUE(four.put("c", -1));
  EXPECT_EQ(four.benchCount(), 1);
  // With c at -1 the field holds b, a and e. Putting c on cell 1, where b stands, sends b to -1,
  // so both counts stay the same: three on the field and one on the bench.
  EXPECT_TRUE(four.put("c", 1));
  EXPECT_EQ(four.at(-1), "b") << "the hero from the bench changes places with the one on the field";
  EXPECT_TRUE(four.put("d", 4));
  EXPECT_FALSE(four.put("b", 5)) << "the field is full for heroes from the bench, too";
  // Seven lies beyond the six cells, and zero is the answer of spotOf for an absent hero, so
  // neither is a place to put somebody.
  EXPECT_FALSE(four.put("c", 7));
  EXPECT_FALSE(four.put("c", 0));
}

TEST(Formation, PutsTanksInFrontAndLateComersOnTheBench) {
  Formation team(Team(), {.cells = 6, .members = 3, .bench = 1});
  EXPECT_TRUE(team.join("striker", false));
  EXPECT_TRUE(team.join("guard", true));
  EXPECT_TRUE(team.join("trickster", false));
  // The guard came second but takes the first cell, since its flag is true. The striker and the
  // trickster fill the cells from 4 on in the order in which they joined.
  EXPECT_EQ(team.at(1), "guard");
  EXPECT_EQ(team.at(4), "striker");
  EXPECT_EQ(team.at(5), "trickster");
  EXPECT_TRUE(team.join("late", true));
  EXPECT_EQ(team.at(-1), "late");
  EXPECT_TRUE(team.full());
  EXPECT_FALSE(team.join("later", true));
  team.leave("guard");
  // Without the guard the field has two left: members doesn't count the bench, and the late one
  // doesn't move up by itself.
  EXPECT_EQ(team.members(), 2);
}

TEST(Formation, LeavesOutWhatDoesNotFit) {
  // Cell 8 is beyond the six cells and place 3 beyond the two on the bench, so c and d drop out.
  // Of a and b one stays, as the limit is one member.
  const Formation team(teamOf({{1, "a"}, {2, "b"}, {8, "c"}}, {{3, "d"}}), {.cells = 6, .members = 1, .bench = 2});
  EXPECT_EQ(team.members(), 1);
  EXPECT_EQ(team.benchCount(), 0);
}

TEST(FormationScreen, SavesDraggedHeroesWhenThePlayerLeaves) {
  TestClient client;
  client.open(kTeamEmbattleMainView).run(1);
  ASSERT_TRUE(client.shows("member_H002"));
  client.drag("member_H002", {0, 90}).run(0.5);
  EXPECT_TRUE(client.sent(protocol::develop::kEmbattle).empty()) << "only when the player is done";
  // Changes from the server must not undo what the player is editing.
  client.player().set("player.bag.IR_Gold.count", 7);
  client.run(0.5);
  client.tap("btn_back").run(1);
  ASSERT_EQ(client.sent(protocol::develop::kEmbattle).size(), 1u);
}

/// The other hand holds the phone, and may touch the list.
TEST(FormationScreen, LeavesADraggedHeroAloneWhenAnotherFingerTaps) {
  TestClient client;
  client.open(kTeamEmbattleMainView).run(1);
  Stage& stage = client.client().stage();
  const auto middleOf = [&](const char* thing) { return client.hand().require(thing).worldBounds().center(); };
  // Both places are measured before the first touch, because a dragged figure moves with the
  // finger. The same hero stands in the team and in the list, where a tap on the row would
  // otherwise take it out of the team.
  const Vec2 carried = middleOf("member_H002"), listed = middleOf("hero_H002");
  stage.touch({.id = 1, .phase = Touch::Phase::Began, .at = carried});
  stage.touch({.id = 1, .phase = Touch::Phase::Moved, .at = carried + Vec2{0, 60}});
  for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) stage.touch({2, phase, listed});
  stage.touch({.id = 1, .phase = Touch::Phase::Ended, .at = carried});
  EXPECT_TRUE(client.run(0.5).shows("member_H002"));
}

/// The list gives its rows to others when it is scrolled, also the row from which a hero was taken.
TEST(FormationScreen, PutsADraggedHeroBackWhenTheListScrollsAway) {
  TestClient client;
  client.open(kTeamEmbattleMainView).run(1);
  Stage& stage = client.client().stage();
  const auto middleOf = [&](const char* thing) { return client.hand().require(thing).worldBounds().center(); };
  const Vec2 carried = middleOf("hero_H014"), beside = middleOf("heroes");
  stage.touch({.id = 1, .phase = Touch::Phase::Began, .at = carried});
  stage.touch({.id = 1, .phase = Touch::Phase::Moved, .at = carried + Vec2{0, 60}});
  stage.touch({.id = 2, .phase = Touch::Phase::Began, .at = beside});
  for (const float way : {20.0f, 500.0f})
    stage.touch({.id = 2, .phase = Touch::Phase::Moved, .at = beside - Vec2{way, 0}});
  for (const int finger : {1, 2}) stage.touch({.id = finger, .phase = Touch::Phase::Ended, .at = beside});
  client.run(1).tap("hero_H002").run(0.5);
  EXPECT_TRUE(client.shows("member_H014"));
  EXPECT_FALSE(client.shows("member_H002")) << "only the tapped hero leaves";
}

/// A player who can play elite stages, which are called the Gala on the screen.
NewPlayer playerWithEliteStages() { return newPlayer().with("player.level", 16).with(wonUpTo("M02P08")); }

/// Elite stages have room for four heroes, and the main team has six.
TEST(FormationScreen, ShowsTheStrongestOfATooLargeTeamAndSavesThemOnlyByTheButton) {
  Value six = Value::map();
  NewPlayer player = playerWithEliteStages();
  int cell = 0;
  for (const char* hero : {"H002", "H007", "H008", "H009", "H012", "H014"}) {
    // The cell is counted up here, before the level below reads it: H002 and H007 get cells 1 and
    // 2 and level 1, the other four get level 60.
    six.set(std::to_string(++cell), hero);
    player.with(protocol::develop::heroPath(hero),
                Value::map({{"level", cell > 2 ? 60 : 1}, {"quality", 10}, {"star", 3}, {"exp", 0}, {"expPool", 0}}));
  }
  TestClient client(player.with("player.teams.MAIN.waves", Value::list({six})));
  client.open(kTeamEmbattleMainView, {.tabType = 2}).run(1);
  for (const char* weak : {"H002", "H007"}) EXPECT_FALSE(client.shows("member_" + std::string(weak)));
  for (const char* strong : {"H008", "H009", "H012", "H014"})
    EXPECT_TRUE(client.shows("member_" + std::string(strong))) << strong;
  client.tap("The Play").run(0.5).tap("Gala").run(0.5);
  EXPECT_TRUE(client.sent(protocol::develop::kEmbattle).empty()) << "opening a tab saves nothing";
  client.tap("btn_save").run(1);
  EXPECT_EQ(client.sent(protocol::develop::kEmbattle).size(), 1u);
  client.tap("btn_back").run(1);
  // Nothing has changed since the button was tapped, so leaving doesn't send the team a second
  // time.
  EXPECT_EQ(client.sent(protocol::develop::kEmbattle).size(), 1u);
}

/// Some seasons of the Arena take two teams, and the next one takes only one again.
TEST(FormationScreen, LetsHeroesOfAnEarlierSecondTeamJoinTheOnlyOne) {
  NewPlayer player = playerWithEliteStages().with("player.level", 20);
  for (const char* hero : {"H002", "H008", "H009"})
    player.with(protocol::develop::heroPath(hero), Value::map({{"level", 20}, {"quality", 10}, {"star", 3}}));
  // Two waves are saved, but the season of this player takes one team. H008 is thus in a wave that
  // is no longer used, and must count as free when the row is tapped.
  const Value both = Value::list({Value::map({{"1", "H002"}}), Value::map({{"1", "H008"}, {"2", "H009"}})});
  TestClient client(player.with("player.teams.ARENA.waves", both));
  client.open(kTeamEmbattleMainView, {.tabType = 3}).run(1);
  client.tap("hero_H008").tap("btn_save").run(1);
  EXPECT_EQ(client.player().at("player.teams.ARENA.waves").size(), 1U);
  EXPECT_TRUE(client.shows("member_H008")) << ::testing::PrintToString(client.texts());
}

TEST(FormationScreen, FillsATeamOnlyWithHeroesWhoAreInNoOtherTeam) {
  // With this matrix both saved waves count. The button fills the first one, and H008 has to stay
  // in the second, so H009 comes in.
  NewPlayer player = playerWithEliteStages().with("player.level", 20).with("player.arena.matrix", "BM_ArenaSeason_3");
  for (const char* hero : {"H002", "H008", "H009"})
    player.with(protocol::develop::heroPath(hero), Value::map({{"level", 20}, {"quality", 10}, {"star", 3}}));
  const Value both = Value::list({Value::map({{"1", "H002"}}), Value::map({{"1", "H008"}})});
  TestClient client(player.with("player.teams.ARENA.waves", both));
  client.open(kTeamEmbattleMainView, {.tabType = 3}).run(1).tap("btn_auto").run(0.5);
  EXPECT_TRUE(client.shows("member_H009"));
  EXPECT_FALSE(client.shows("member_H008")) << "this hero is in the other team";
}

TEST(FormationScreen, ClosesAfterSavingWhenAskedTo) {
  TestClient client(playerWithEliteStages());
  // The stage view is opened first so that there is a screen to return to. Waiting for it at the
  // end is the check: btn_back isn't tapped, so the screen has to close by itself.
  client.open("stageView").run(1).open(kTeamEmbattleMainView, {.tabType = 1, .leavesWhenSaved = true}).run(1);
  client.tap("btn_auto").run(0.5).tap("btn_save").wait("stageView");
}

/// Substitutes enter when a hero falls, so the shown combat counts them, too.
TEST(FormationScreen, HasABenchForEliteStages) {
  NewPlayer player = playerWithEliteStages();
  for (const char* hero : {"H002", "H007", "H008", "H009", "H012", "H014"})
    player.with(protocol::develop::heroPath(hero), Value::map({{"level", 16}, {"quality", 10}, {"star", 3}}));
  TestClient client(player);
  client.open(kTeamEmbattleMainView, {.tabType = 2}).run(1);
  EXPECT_TRUE(client.shows("panel.bench"));
  // TeamRules reads the team from the world, so the team must be saved before its strength is
  // compared with the number on the screen.
  client.tap("btn_auto").run(0.5).tap("btn_save").run(1);
  World& world = client.client().world();
  const Team team = TeamRules(world).forFight(TeamType::kElite);
  ASSERT_FALSE(team.getSupport().empty());
  const double strength = battlePlayerData(world, team, GameEnvType::kElite)["combat"].number();
  EXPECT_EQ(client.text("panel.combat"), GameStyle::amountText(static_cast<std::int64_t>(strength)));
  EXPECT_EQ(PointSummary::of(world, *world.get<Stages>().getPointById("E01P01")).ownCombat, strength);
  client.savePictureIfWanted("gala-team.png");
  client.tap("The Play").run(0.5);
  EXPECT_FALSE(client.shows("ELITE.SpStageTeamView.panel.bench"));
}

/// When a team has less than half of the possible strength, rivals meet the player's stronger heroes instead. Of five
/// equal heroes, three are more than half, and two are less.
TEST(FormationScreen, WarnsWhenRivalsWillMeetStrongerHeroesInstead) {
  NewPlayer player = newPlayer().with("player.level", 60).with("player.groupId", "Group_2");
  for (const char* hero : {"H002", "H007", "H008", "H009", "H012"})
    player.with(protocol::develop::heroPath(hero), Value::map({{"level", 40}, {"quality", 10}, {"star", 3}}));
  const Value three = Value::list({Value::map({{"1", "H002"}, {"2", "H007"}, {"4", "H008"}})});
  for (const std::string_view kind : {TeamType::kArena, TeamType::kArenaGroup, TeamType::kMain}) {
    const std::string type(kind);
    TestClient client(player.with("player.teams." + type + ".waves", three));
    client.open(kTeamEmbattleMainView, {.teamType = type, .environment = type}).run(1);
    EXPECT_FALSE(client.shows("weak")) << type;
    client.tap("hero_H007").run(0.5);
    EXPECT_EQ(client.shows("weak"), kind != TeamType::kMain) << type;
    client.tap("btn_save").run(1).savePictureIfWanted("weak-" + type + ".png");
    if (kind == TeamType::kMain) continue;
    // The saved team holds H002 and H008. That H007 is in the team for the defence shows that the
    // rules chose other heroes than the saved ones.
    const Team met = TeamRules(client.client().world()).forDefence(kind);
    EXPECT_TRUE(client.shows("weak") && met.isInTeam("H007")) << type;
  }
  // Two of the five equal heroes stand here, in different waves, and H014 isn't among the five
  // that were raised to level 40. The warning has to come from the sum over the waves.
  const Value small =
      Value::list({Value::map({{"1", "H002"}}), Value::map({{"1", "H007"}}), Value::map({{"1", "H014"}})});
  const std::string type(TeamType::kCrossArena);
  TestClient client(player.with("player.teams." + type + ".waves", small));
  client.open(kTeamEmbattleMainView, {.teamType = type, .environment = type}).run(1);
  EXPECT_TRUE(client.shows("weak")) << "all three teams together";
}

}  // namespace
}  // namespace qel
