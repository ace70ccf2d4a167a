// The map of the campaign: hints how to grow stronger, points and boxes, the elite campaign, badges, and sweeps.
#include <gtest/gtest.h>

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Stage.h"
#include "protocol/develop.h"
#include "protocol/practice.h"
#include "protocol/spstage.h"
#include "protocol/stage.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/activity/model/ResourceDoubleActivity.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/common/LostFightView.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/practice/model/StagePractices.h"
#include "qel/gameplay/spstage/model/SpStages.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/stage/controller/MapWay.h"
#include "qel/gameplay/stage/controller/PointSummary.h"
#include "qel/gameplay/stage/controller/StageBadgeSystem.h"
#include "qel/gameplay/stage/controller/StageBoxes.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "qel/gameplay/stage/controller/Suggestion.h"
#include "qel/gameplay/stage/model/EliteStageMap.h"
#include "qel/gameplay/stage/model/ReadyBoxes.h"
#include "qel/gameplay/stage/service/StageService.h"
#include "qel/gameplay/stage/view/StageWayWidget.h"
#include "qel/gameplay/strong/api.h"
#include "qel/gameplay/strong/model/GrowthWays.h"
#include "qel/gameplay/team/api.h"
#include "qel/launch/api.h"
#include "support/CheckLayout.h"
#include "support/HasRedPoint.h"
#include "support/NotEmpty.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::develop;
using namespace protocol::stage;
using Kind = GrowthWay::Kind;

/// A player who has won the main campaign with so many stars, and with `all` also the elite and the hard campaign.
NewPlayer finishedCampaign(int stars, bool all = false) {
  // The lambda copies `stars` and `all`, because it is stored in the returned player and runs only
  // after this function has ended.
  return newPlayer().with("player.level", 60).with([=](PlayerData& player) {
    ConfigReader& config = player.world().config();
    for (const std::string& map : config.getKeysOfTable("StageMap"))
      for (const Value& point : config.getRecordById("StageMap", map)["SubPoint"].items()) {
        // The table StageMap lists the maps of the main campaign and of the elite campaign
        // together, so the type of each point decides whether it is skipped.
        const bool elite = config.getDataByNameIdAndKey("StagePoint", point.view(), "Type").view() == StageType::kElite;
        if (elite && !all) continue;
        player.set(pointPath(map, point.view(), "isPass"), true);
        player.set(pointPath(map, point.view(), "stars"), stars);
      }
    // Hard points have a table of their own, and there only stars are set. The map comes from the
    // point's row, as the path needs both.
    for (const std::string& point : config.getKeysOfTable("StageHardPoint"))
      if (all)
        player.set(pointPath(config.getRecordById("StageHardPoint", point)["Map"].text(), point, "stars"), stars);
  });
}

/// The combat value of the main team, as the server computes it.
double strength(TestClient& client) {
  // Since this reads the server's data, a change made by a request or by `set` counts at once,
  // without running the client first.
  return CombatSystem(client.player().world()).getSimpleTeamCombat(TeamType::kMain);
}

const GrowthWay* wayOf(const std::vector<GrowthWay>& ways, Kind kind) {
  // The result points into `ways`, so the vector must outlive it. With a temporary vector only the
  // comparison with nullptr is allowed. As the ways are sorted by gain, the first match is also
  // the best of its kind.
  const auto found = std::ranges::find_if(ways, [kind](const GrowthWay& way) { return way.kind == kind; });
  return found == ways.end() ? nullptr : &*found;
}

TEST(Hints, PromiseTheGainThatThePlayerGets) {
  // The two heroes at level 9, the limited gold and the twelve items allow some steps of quality
  // but not endless ones. Without exp items the levels stay as they are.
  TestClient client{finishedCampaign(3)
                        .with(heroPath("H002", "level"), 9)
                        .with(heroPath("H014", "level"), 9)
                        .withItem("IR_Gold", 30'000)
                        .withItem("IM_QualityUp", 12)
                        .withItem("IM_CocoaExp", 0)};
  World& world = client.client().world();
  const auto ways = growthWays(world, TeamType::kMain, GameEnvType::kNormal);
  // The comparison uses `>`, so the largest gain has to come first. Other tests rely on this when
  // they read `front()`.
  EXPECT_TRUE(std::ranges::is_sorted(ways, [](const auto& a, const auto& b) { return a.gain > b.gain; }));
  const GrowthWay* quality = wayOf(ways, Kind::Quality);
  ASSERT_NE(quality, nullptr);
  EXPECT_FALSE(quality->heroId.empty());

  const double before = strength(client);
  std::vector<std::string> team;
  // The ids are copied, because the requests below change the heroes on the server while the loop
  // goes over them.
  for (const auto& [place, id] : world.get<TeamBook>().activeTeam(TeamType::kMain).getWaves().front())
    team.push_back(id);
  // Goes round the team until a whole round brings no success, which is `resCode` 0. As `|=`
  // doesn't stop at the first success, every hero is tried in each round. The loop ends because
  // each step uses up items.
  for (bool more = true; more;) {
    more = false;
    for (const std::string& id : team)
      more |= client.server()
                  .request(client.client().roleId(), kHeroEvolutionUp, Value::map({{"heroId", id}}))["resCode"]
                  .integer() == 0;
  }
  EXPECT_GT(strength(client), before);
  // The promise may be too small by a tenth but never too large: for a promised gain of 1000 the
  // real one has to lie between 1000 and 1100.
  EXPECT_GE(strength(client) - before, quality->gain);
  EXPECT_LE(strength(client) - before, quality->gain * 1.1)
      << "the better quality may also bring a soul, which isn't counted";
  // The items are spent now, so the same calculation must no longer offer a way of this kind.
  EXPECT_EQ(wayOf(growthWays(client.player().world(), TeamType::kMain, GameEnvType::kNormal), Kind::Quality), nullptr)
      << "the player can't pay for another quality";
}

/// Only the four strongest of these six heroes fight in the Gala, though the others would grow more.
TEST(Hints, OfTheGalaLeadToThoseWhoFightThere) {
  NewPlayer player = finishedCampaign(3).withItem("IR_Gold", 30'000).withItem("IM_CocoaExp", 300);
  Value six = Value::map();
  for (const char* id : {"H002", "H009", "H012", "H014", "H015", "H019"}) {
    // `six.size()` is read before the hero is added. So H002 and H009 get level 5 and the other
    // four level 20, which makes the first two the ones with more room to grow.
    player.with(heroPath(id), Value::map({{"level", six.size() < 2 ? 5 : 20}, {"quality", 20}, {"star", 1}}));
    six.set(std::to_string(six.size() + 1), id);
  }
  TestClient client{player.with("player.teams.MAIN.waves", Value::list({six}))};
  World& world = client.client().world();
  const auto ways = growthWays(world, TeamType::kElite, GameEnvType::kNormal);
  // Without this check the loop below would also pass if no way at all was found.
  EXPECT_NE(wayOf(ways, Kind::Level), nullptr);
  // Some ways belong to no single hero and have an empty id. They can't be checked against the
  // team.
  for (const GrowthWay& way : ways)
    if (!way.heroId.empty())
      EXPECT_TRUE(TeamRules(world).forFight(TeamType::kElite).isInTeam(way.heroId)) << way.heroId;
}

/// The hint on the map must change when a new level allows heroes the next quality.
TEST(Hints, ChangeWithTheLevel) {
  NewPlayer player = newPlayer()
                         .with("player.level", 14)
                         .withItem("IM_QualityUp", 200)
                         .withItem("IR_Gold", 100'000)
                         .withItem("IM_CocoaExp", 400);
  // Level 14 with quality 20 puts the heroes just below the limit. Items and gold are plentiful,
  // so the player's level is all that holds them back.
  for (const char* id : {"H002", "H014"}) player.with(heroPath(id, "level"), 14).with(heroPath(id, "quality"), 20);
  TestClient client{player.with(wonUpTo("M01P08"))};
  client.open(kStageView, {.mapId = "M02"}).run(2);
  const std::string before = client.text("btn_grow.what");
  // The view stays open while the level changes on the server. The run after it passes the change
  // on to the client, and the hint must then update by itself.
  client.player().set("player.level", 15);
  client.run(1);
  EXPECT_NE(client.text("btn_grow.what"), before);
}

/// For a new hero with a much lower level than the others, the hint is to give experience first, and then to add the
/// hero to the team.
TEST(Hints, RaiseNewHeroesAndThenAddThemToTheTeam) {
  NewPlayer player = newPlayer().with(wonUpTo("M01P04"));
  // The two older heroes are at the player's level, so that the new hero clearly lags behind them.
  for (const char* id : {"H002", "H014"}) player.with(heroPath(id, "level"), 6).with(heroPath(id, "quality"), 20);
  // `newHero` needs a world to work with, which exists only once the player's data does, hence the
  // lambda.
  player.with([](PlayerData& data) { data.set(heroPath("H015"), HeroGrowth(data.world()).newHero("H015")); });
  TestClient client{player.with("player.level", 6).withItem("IM_CocoaExp", 40).withItem("IM_QualityUp", 5)};
  // This is the server's world, so each calculation below sees the changes made just before it.
  World& world = client.player().world();
  const auto ways = growthWays(world, TeamType::kMain, GameEnvType::kNormal);
  ASSERT_FALSE(ways.empty());
  const GrowthWay first = ways.front();
  EXPECT_EQ(first.kind, Kind::Level);
  EXPECT_EQ(first.heroId, "H015");
  // Taking the exp items away removes the better first step, and the advice has to move on to the
  // team.
  client.player().remove(protocol::develop::kPlayer + "bag.IM_CocoaExp");
  EXPECT_NE(wayOf(growthWays(world, TeamType::kMain, GameEnvType::kNormal), Kind::Team), nullptr)
      << "without exp items the hint is to add the hero at once";
  // The new hero now has the same level and quality as the others, so joining the team becomes the
  // best way and not just one of several.
  client.player().set(heroPath("H015", "level"), 6);
  client.player().set(heroPath("H015", "quality"), 20);
  EXPECT_EQ(growthWays(world, TeamType::kMain, GameEnvType::kNormal).front().kind, Kind::Team);

  // The tips below are computed from the client's data, which needs a moment to take over the
  // changes.
  client.run(0.5);
  // Each row names a team, the tab of the editor and the team type passed to it. The main team
  // opens tab 1 without a type, while the arena opens tab 0 with ARENA.
  for (const auto& [team, tab, edited] : {std::tuple{TeamType::kMain, 1, ""}, {TeamType::kArena, 0, "ARENA"}}) {
    const auto tips = getGrowthTips(client.client(), team);
    const auto way = std::ranges::find(tips, kTeamEmbattleMainView.name, [](const auto& tip) { return tip.way.view; });
    // An ASSERT, because the next line dereferences the iterator.
    ASSERT_NE(way, tips.end()) << team;
    const auto editor = way->way.payload.as<TeamEmbattle>();
    EXPECT_EQ(std::tuple(editor.tabType, editor.teamType), std::tuple(tab, edited)) << "the tip opens the wrong team";
  }
  for (const bool helps : {true, false}) {
    // The same defeat is shown with and without `growthHelps`, so this flag alone decides about
    // the advice. The popup is closed before the next turn, or its texts would still be found.
    client.open(kNewStageLoseView, {.hp = 1, .hpTotal = 2, .growthHelps = helps}).run(1);
    EXPECT_EQ(client.shows("What would help now"), helps);
    client.client().scene().popups().closeAllPopups();
    client.run(0.5);
  }
}

/// Five of seven heroes are in the team, the two strongest outside. One of them takes the free place, and the other one
/// replaces the weakest.
TEST(Hints, CountWhoWouldLeaveTheTeam) {
  NewPlayer player = newPlayer().with(wonUpTo("M03P08")).with("player.level", 30);
  Value five = Value::map();
  int level = 20;
  // Levels rise with the order of the list: H002 gets 21 and H026 gets 27. The first five, up to
  // level 25, fill places 1 to 5, and H012 and H026 with 26 and 27 stay outside.
  for (const char* id : {"H002", "H014", "H009", "H015", "H019", "H012", "H026"}) {
    player.with(heroPath(id), Value::map({{"level", ++level}, {"quality", 20}, {"star", 1}}));
    if (five.size() < 5) five.set(std::to_string(five.size() + 1), id);
  }
  TestClient client{player.with("player.teams.MAIN.waves", Value::list({five}))};
  const double before = strength(client);
  const auto ways = growthWays(client.player().world(), TeamType::kMain, GameEnvType::kNormal);
  const GrowthWay* more = wayOf(ways, Kind::Team);
  ASSERT_NE(more, nullptr);
  // The team is built by the rules themselves and then saved, so the real gain can be compared
  // with the promised one. A difference of 1 is left for rounding.
  const Team best = TeamRules(client.player().world()).strongest(TeamType::kMain);
  client.player().set("player.teams.MAIN", best.toValue());
  EXPECT_NEAR(more->gain, strength(client) - before, 1);
}

/// Nobody looks at a contest's team before each fight, so it may have been saved before the best heroes came.
TEST(Hints, TellWhenAContestTeamIsNoLongerTheBest) {
  NewPlayer player = newPlayer().with(wonUpTo("M03P08")).with("player.level", 30);
  Value six = Value::map();
  int level = 20;
  // H002 to H012 with levels 21 to 26 fill all six places, and H026 with level 27 is left out. The
  // saved team is full but no longer the best.
  for (const char* id : {"H002", "H014", "H009", "H015", "H019", "H012", "H026"}) {
    player.with(heroPath(id), Value::map({{"level", ++level}, {"quality", 20}, {"star", 1}}));
    if (six.size() < 6) six.set(std::to_string(six.size() + 1), id);
  }
  TestClient client{player.with("player.teams.ARENA.waves", Value::list({six}))};
  // Searches the tips by name through a projection. It reads the client's data, so the client has
  // to run after each change on the server.
  const auto tells = [&] {
    const auto tips = getGrowthTips(client.client(), TeamType::kArena);
    return std::ranges::find(tips, "Team_Auto", &GrowthTip::name) != tips.end();
  };
  EXPECT_TRUE(tells());
  // Saving the strongest team is what the hint asks for, so the hint has to disappear afterwards.
  client.player().set("player.teams.ARENA", TeamRules(client.player().world()).strongest(TeamType::kArena).toValue());
  client.run(0.5);
  EXPECT_FALSE(tells());
}

TEST(Hints, LeadToRecruitingOnlyForFreeRecruits) {
  // Returns the gain that recruiting promises, or 0 if it isn't offered. Each call uses a new
  // player who differs only in the one item.
  const auto gain = [](const char* item, int count) {
    TestClient client{newPlayer().with("player.level", 8).withItem(item, count).with(wonUpTo("M01P08"))};
    const auto ways = growthWays(client.player().world(), TeamType::kMain, GameEnvType::kNormal);
    const GrowthWay* recruit = wayOf(ways, Kind::Draw);
    return recruit ? recruit->gain : 0;
  };
  // A player without gold is the measure for both checks. Items for recruits must raise the gain
  // above it, while even 900,000 gold must not change it.
  EXPECT_GT(gain("IM_DiamondDraw", 40), gain("IR_Gold", 0));
  EXPECT_EQ(gain("IR_Gold", 900'000), gain("IR_Gold", 0));
}

TEST(Hints, LeaveOutWhatGainsTooLittle) {
  // With 40 exp items exactly one tip is worth showing, and with none the list is empty.
  for (const int expItems : {0, 40}) {
    NewPlayer player = newPlayer().with("player.level", 6).with(wonUpTo("M01P01"));
    TestClient client{player.withItem("IR_Gold", 0).withItem("IR_Diamond", 0).withItem("IM_CocoaExp", expItems)};
    const auto tips = client.client().get<StageSystem>().getFailedShowFuncList("M01P08", TeamType::kMain);
    EXPECT_EQ(tips.size(), expItems > 0 ? 1 : 0);
    // The smallest gain that may be shown is 0.03 * 550 = 16.5. The lose view must agree with the
    // list and hide its heading if the list is empty.
    for (const GrowthTip& tip : tips) EXPECT_GE(tip.gain, 0.03 * 550) << tip.name;
    client.open(kNewStageLoseView, {.hp = 1, .hpTotal = 2, .pointId = "M01P08"}).run(1);
    EXPECT_EQ(client.shows("What would help now"), expItems > 0);
  }
}

/// The player's team is too weak, and there is nothing left to spend on it.
TEST(Hints, SayWhereThereIsMoreToEarn) {
  Value six = Value::map();
  // Gold, diamonds and skill points are all set to zero, so that none of the usual ways to grow
  // can be paid for.
  NewPlayer player = newPlayer().with("player.level", 10).withItem("IR_Gold", 0).withItem("IR_Diamond", 0);
  for (const char* id : {"H002", "H009", "H014", "H015", "H019", "H026"}) {
    six.set(std::to_string(six.size() + 1), id);
    player.with(heroPath(id), Value::map({{"level", 7}, {"quality", 10}, {"star", 1}}));
  }
  // Three stars at every point up to M02P08 are needed, because the advice is to sweep and only
  // points with all stars can be swept.
  TestClient client{player.with(wonUpTo("M02P08", 3))
                        .with("player.teams.MAIN.waves", Value::list({six}))
                        .withItem("IR_SkillPoint", 0)};
  client.open(kStageView, {.mapId = "M03"}).run(2);
  EXPECT_EQ(client.text("btn_grow.what"), "Earn more");
  // The same advice has to come from three places: the button on the map, the list of
  // recommendations and the lose view.
  const auto advice = client.client().get<StrongSystem>().getShowRecommendItems();
  ASSERT_FALSE(advice.empty());
  EXPECT_EQ(advice.front().getId(), "List_Rec_Sweep");
  const auto afterDefeat = client.client().get<StageSystem>().getFailedShowFuncList("M03P01", "");
  ASSERT_EQ(afterDefeat.size(), 1u);
  EXPECT_EQ(afterDefeat.front().way.view, kStageSuperWipeView.name);
  client.tap("btn_grow").wait(kStageSuperWipeView.name);
  // The rewards of a sweep.
  client.player().set("player.bag.IR_Power.count", 40);
  // Exp items are something that the heroes can use at once, so the button has to turn from
  // earning to spending.
  client.player().set("player.bag.IM_CocoaExp.count", 400);
  client.client().scene().popups().closeAllPopups();
  EXPECT_NE(client.run(1).text("btn_grow.what"), "Earn more") << "the rewards can be spent";
}

/// As long as a new player has stamina, the experience from fights must suffice for the levels that the next points
/// need. Only the first point of a map may need more.
TEST(ALevelLock, StopsNewPlayersOnlyBetweenTwoMaps) {
  // Plays the main campaign in numbers only, without battles: each point costs stamina, the
  // stamina spent becomes experience, and new levels give stamina back.
  ConfigReader& config = testConfig();
  int level = 1;
  std::int64_t stamina = 160, exp = 0;
  for (const std::string& id : config.getKeysOfTable("StagePoint")) {
    const Value& point = config.getRecordById("StagePoint", id);
    // Points of other campaigns and points without a battle take no part in the sum. The rest is
    // expected in the order of the table.
    if (!id.starts_with("M") || point["PointType"].view() == "HIDE") continue;
    const std::int64_t cost = point["StaminaCost"].integer();
    const bool isLocked = level < point["OpenLevel"].integer();
    // The walk ends where the stamina runs out or where a map's first point is locked, which is
    // allowed. At any other locked point it goes on to the expectation below, which fails.
    if (stamina < cost || (isLocked && id.ends_with("P01"))) break;
    EXPECT_FALSE(isLocked) << id << " at level " << level;
    stamina -= cost;
    // One point of stamina gives one point of experience.
    exp += cost;
    // A lambda, because `level` changes in the loop and the row has to be read again for each
    // level.
    const auto row = [&] { return config.getRecordById("Level", std::to_string(level)); };
    // One fight may bring more than one level. `++level` runs after the body, so the experience is
    // subtracted and the stamina added by the row of the level that is being left. If a level
    // needs 10 and there are 12, 2 remain for the next.
    for (; exp >= row()["PlayerExp"].integer(); ++level) {
      exp -= row()["PlayerExp"].integer();
      stamina += row()["GetPower"].integer();
    }
  }
  // Without this lower bound the test would also pass if the walk stopped at the first map.
  EXPECT_GE(level, 12) << "the stamina must suffice for four maps";
}

TEST(ALevelLock, SaysWhatOpensTheNextPoint) {
  // Returns the first point of the next map that is closed by the level alone, or nullptr if the
  // play can go on. The map must exist, as it is dereferenced.
  const auto lockedPoint = [](TestClient& client) {
    return nextLockedByLevel(*nextMap(*client.client().world().get<Stages>().getStage(StageType::kMain)));
  };
  const auto atLevelFive = [](const char* last) { return newPlayer().with("player.level", 5).with(wonUpTo(last)); };
  // Both players have level 5 and differ by one victory. After M01P07 there is still an open point
  // on the map, and after M01P08 only the locked M02P01 is left.
  TestClient onTheWay(atLevelFive("M01P07")), locked(atLevelFive("M01P08"));
  EXPECT_EQ(lockedPoint(onTheWay), nullptr) << "the next point is open";
  ASSERT_TRUE(lockedPoint(locked));
  EXPECT_EQ(lockedPoint(locked)->getId(), "M02P01");
  locked.open(kHomeView).run(1);
  EXPECT_TRUE(locked.shows("Level 6 opens 2-1"));
  locked.open(kStageView).run(2);
  EXPECT_TRUE(locked.text("next.ahead").starts_with("Opens at level 6. To the next: ")) << locked.text("next.ahead");
  EXPECT_EQ(locked.text("btn_fight"), "Rehearsal") << "the player can practise meanwhile";
  // The button offers one pastime after another. Passing all lessons of the first practice map
  // removes the first offer, so the next one has to appear.
  for (const auto& lesson : locked.client().world().get<StagePractices>().maps().front().points)
    locked.player().set(protocol::practice::pointPath("PM01", lesson->getId()), Value::map({{"passed", true}}));
  locked.open(kStageView).run(2);
  EXPECT_EQ(locked.text("btn_fight"), "Today's Shows");
  locked.tap("btn_fight").wait("SpStageMainView");
  // One point with all stars is enough to make sweeping possible, and this offer then comes before
  // the shows.
  locked.player().set(protocol::stage::pointPath("M01", "M01P03", "stars"), 3);
  locked.open(kStageView).run(2);
  EXPECT_EQ(locked.text("btn_fight"), "Sweep") << "only sweeps bring experience now";
  locked.tap("btn_fight").wait(kStageSuperWipeView.name);

  // When the Gala waits for a level, the button offers to sweep points of the Gala.
  TestClient elite(finishedCampaign(3, true));
  World& world = elite.client().world();
  // Each campaign must suggest sweeps of its own points, so the type in the route has to match the
  // stage that was asked about.
  for (const auto type : {StageType::kMain, StageType::kElite}) {
    const Route way = suggestMeanwhile(world, *world.get<Stages>().getStage(type)).way;
    EXPECT_EQ(way.payload.as<FastStages>().stageType, type);
  }
}

TEST(ALevelLock, IsShownOnTheCardOfTheNextMap) {
  // All four players have won the same points. Only the level and the opened map differ: the main
  // campaign goes on at level 11 and the Gala at level 12.
  for (const auto& [won, level, words] : {std::tuple{"M03", 10, "Its next fight opens at level 11."},
                                          {"M03", 11, "The play goes on there."},
                                          {"E02", 11, "Its next fight opens at level 12."},
                                          {"E02", 12, "The play goes on there."}}) {
    TestClient client{newPlayer().with("player.level", level).with(wonUpTo("M03P08")).with(wonUpTo("E02P04"))};
    client.open(kStageView, {.mapId = won}).run(2);
    // The name of the picture is built from the row, as in M03-at-level-10.png, so that no row
    // overwrites another's.
    checkLayout(client, won + std::string("-at-level-") + std::to_string(level) + ".png");
    EXPECT_EQ(client.text("next.ahead"), words) << won;
    EXPECT_EQ(client.text("btn_fight.what"), "Next chapter") << "the player can open the next map";
    // The red point leads to a map where something can be done, so it is expected only in the rows
    // without a lock. One side is made a std::string so that the texts are compared and not the
    // addresses.
    EXPECT_EQ(hasRedPoint(client.hand().require("btn_next")), words == std::string("The play goes on there."))
        << won << level;
  }
}

TEST(ALevelLock, IsNotHiddenByTheCard) {
  for (const auto& [won, next] : {std::pair{"M02P05", "M02P06"}, {"M05P06", "M05P07"}, {"M09P06", "M09P07"}}) {
    // One level below what the next point asks for, so that its lock is certainly on the map.
    // Reading the level from the table keeps the test valid when the numbers change.
    const int opens = testConfig().getDataByNameIdAndKey("StagePoint", next, "OpenLevel").asInt();
    TestClient client{newPlayer().with("player.level", opens - 1).with(wonUpTo(won))};
    client.open(kStageView).run(2);
    const Rect lock = client.hand().require(next + std::string(".target")).worldBounds();
    // The card may touch the lock but must not cover any part of it. The three points are on
    // different maps, as their places differ.
    EXPECT_EQ(lock.overlap(client.hand().require("next").worldBounds()).squarePixels(), 0) << next;
  }
}

TEST(AMapWonLongAgo, LeadsToTheOneWhereThePlayGoesOn) {
  TestClient client{newPlayer().with("player.level", 20).with(wonUpTo("M04P02"))};
  // The button has to skip the won maps between and go straight from chapter 1 to chapter 4, where
  // M04P03 is next.
  client.open(kStageView, {.mapId = "M01"}).run(2).tap("Next chapter").run(2);
  EXPECT_TRUE(client.text("title.name").starts_with("4 ")) << client.text("title.name");
}

/// Nobody should begin the last fight of a won map of the Gala again, just because the others are won, too.
TEST(AMapWonLongAgo, OfTheGalaLeadsToTheNextWhenAllAreWon) {
  TestClient client{newPlayer().with("player.level", 60).with(wonAll(2))};
  client.open(kStageView, {.mapId = "E01"}).run(2);
  // Four points with two stars each have 8 stars of 12.
  EXPECT_EQ(client.text("next.ahead"), "8 of 12 stars") << "nothing is left to win there but stars";
  client.tap("Next chapter").run(2);
  EXPECT_NE(client.text("title.name").find("2 "), std::string::npos) << client.text("title.name");
}

TEST(ALevelLock, StopsLinksToTheRoadShow) {
  TestClient client;
  // The link asks for a campaign that is still locked. The player has to end on the normal map
  // with a message that names the level.
  client.open(kStageView, {.stageType = "ADVENTURE"}).run(0.5);
  EXPECT_EQ(client.viewName(), kStageView.name);
  EXPECT_TRUE(client.shows("Reach level 28")) << "the Road Show is still locked";
}

TEST(AFinishedCampaign, LeadsToTheEliteCampaignAndThenToMissingStars) {
  // Points into the stages of whichever client was asked last. The first client ends with the
  // block below, so the pointer must be set again before it is used after that.
  const BaseStagePoint* next = nullptr;
  {
    TestClient client{finishedCampaign(2)};
    const Stages& stages = client.client().world().get<Stages>();
    const StarCount stars = starsOf(*stages.getStage(StageType::kMain));
    // Every point has two of three stars. Multiplying crosswise avoids fractions: for eight
    // points, 16 * 3 equals 24 * 2.
    EXPECT_EQ(stars.held * 3, stars.most * 2);
    client.open(kHomeView).run(1);
    EXPECT_TRUE(client.shows(std::to_string(stars.held) + " of " + std::to_string(stars.most)));
    client.open(kStageView).run(2);
    EXPECT_EQ(client.text("next.name"), "To be continued");
    // With the elite campaign still to be won, the next point has to come from there, although
    // stars are missing in the main campaign.
    next = nextAfterMain(stages);
    ASSERT_NE(next, nullptr);
    EXPECT_EQ(next->getType(), StageType::kElite);
    client.tap("next.btn_fight").run(3);
    EXPECT_TRUE(client.text("title.name").starts_with("Gala")) << client.text("title.name");
  }
  TestClient afterwards{finishedCampaign(2, true)};
  // Now nothing is left to win, so the first point with a missing star follows, which is M01P01 as
  // all points have two.
  next = nextAfterMain(afterwards.client().world().get<Stages>());
  ASSERT_NE(next, nullptr);
  EXPECT_EQ(next->getId(), "M01P01");
  TestClient everything{finishedCampaign(3, true)};
  // With all stars there is no next point. The map must cope with nullptr and show no button for a
  // fight.
  EXPECT_EQ(nextAfterMain(everything.client().world().get<Stages>()), nullptr);
  everything.open(kStageView).run(1);
  EXPECT_FALSE(everything.shows("next.btn_fight"));
}

TEST(QuickSweep, OffersWhatAPointAllows) {
  TestClient client{newPlayer().with("player.level", 35).withItem("IR_Power", 100).with([](PlayerData& player) {
    // M01P02 has two stars, so it stands between two points that can be swept and has to be sorted
    // below them.
    for (const auto& [point, stars] : {std::pair{"M01P01", 3}, {"M01P02", 2}, {"M01P03", 3}}) {
      player.set(pointPath("M01", point, "isPass"), true);
      player.set(pointPath("M01", point, "stars"), stars);
    }
  })};
  client.open(kStageSuperWipeView).run(1);
  // World coordinates grow upwards, so a greater `y` means a higher place in the list.
  const auto heightOf = [&](const char* point) { return client.hand().require(point).worldBounds().y; };
  EXPECT_GT(heightOf("M01P03"), heightOf("M01P02")) << "points that can be swept stand above the others";
  EXPECT_TRUE(client.shows("M01P01.btn_wipe"));
  EXPECT_FALSE(client.shows("M01P01.btn_challenge"));
  EXPECT_FALSE(client.shows("M01P02.btn_wipe")) << "a star is missing";
  EXPECT_TRUE(client.shows("M01P02.btn_challenge"));
  client.tap("M01P01.btn_wipe").wait("mainStageWipeView").run(4);
  ASSERT_EQ(client.sent(kWipeStage).size(), 1u);
  EXPECT_EQ(client.sent(kWipeStage)[0]["wipeTimes"].integer(), 10) << "at level 35 the button sweeps ten times";
  client.tap("main.btn_ok").run(1).tap("Missing stars").run(1);
  EXPECT_FALSE(client.shows("M01P01.btn_challenge")) << "all stars are won there";
  EXPECT_TRUE(client.shows("M01P02.btn_challenge"));
  // The button in the point's own view sweeps once, unlike the one in the list, so the last
  // request has to name one run.
  client.open("stagePointDetailView", Value::map({{"pointId", "M01P01"}})).run(1).tap("btn_wipe").run(1);
  EXPECT_EQ(client.sent(kWipeStage).back()["wipeTimes"].integer(), 1);
}

TEST(QuickSweep, KeepsThePlaceInEveryChapter) {
  TestClient client{newPlayer().with("player.level", 35).withItem("IR_Power", 900).with(wonUpTo("M03P08", 3))};
  // The list is moved first, because at its start a lost position wouldn't be noticed.
  client.open(kStageSuperWipeView).run(1).drag("M03P02", {0, 300}).run(1);
  const Vec2 before = client.hand().find("M03P06")->worldBounds().center();
  client.tap("M03P06.btn_wipe").wait("mainStageWipeView").run(4).tap("main.btn_ok").run(1);
  // The sweep changes the stamina and the bag, which may rebuild the list. The row must stand
  // exactly where it was, so that the player can tap again at the same place.
  EXPECT_EQ(client.hand().find("M03P06")->worldBounds().center(), before);
}

/// Whoever looks for Paint sweeps until there is enough, and then reads how much it was.
TEST(QuickSweep, IsForTheItemThatHasLedThere) {
  TestClient client{newPlayer().with("player.level", 60).withItem("IR_Power", 900).with(wonAll(3))};
  // The wanted item and its amount enter at the source view and have to be handed on through the
  // list to the sweep.
  client.open(kSourceView, {.id = "IM_QualityUp", .needNum = 4567}).run(1).tap("main.sources.source").run(2);
  client.tap("btn_wipe").wait("mainStageWipeView").run(4);
  EXPECT_EQ(client.sent(kWipeStage).back()["targetItem"].text(), "IM_QualityUp");
  // The expected text is made by the game's own formatting, so the test doesn't depend on how
  // large numbers are shortened.
  EXPECT_TRUE(client.shows(GameStyle::amountText(4567))) << testing::PrintToString(client.texts());
}

TEST(AWanderingBox, CanBeOpenedAtItsNewPoint) {
  TestClient client{newPlayer().with([](PlayerData& player) {
    // `wonUpTo` returns a function on the player's data, which is called here directly because the
    // boxes have to be set in the same step.
    wonUpTo("M01P02")(player);
    // The same box, which began at M01P04, is put at two points: M01P02 is won, and M01P03 is not.
    // So one player is enough for both cases.
    const Value ran = Value::map({{"initialPoint", "M01P04"}, {"initialStatus", 0}, {"inPoint", true}});
    for (const char* point : {"M01P02", "M01P03"}) player.set(pointPath("M01", point, "runBoxes.0"), ran);
  })};
  client.open(kStageView).run(2).tap("run_M01P03").wait("rewardBoxView").run(1);
  EXPECT_TRUE(client.shows("OK")) << "the point has to be won first";
  client.tap("main.btn_ok").run(1).tap("run_M01P02").wait("getRewardView").run(1).tap("btn_ok").run(1);
  // A single request shows that the tap on the box at the unwon point only opened the popup and
  // asked nothing of the server.
  EXPECT_EQ(client.sent(kRunBox).size(), 1u);
  EXPECT_FALSE(client.shows("run_M01P02"));
}

/// The wandering box must not disappear when a new level unlocks the next point, because the hero still stands at the
/// same point.
TEST(AWanderingBox, StaysWhenALevelOpensTheNextPoint) {
  constexpr int kLocked = 11;
  // At level 11 the point after M03P06 is still locked, and level 12 opens it while the map is
  // being shown.
  TestClient client{newPlayer()
                        .with("player.level", kLocked)
                        .with(wonUpTo("M03P06"))
                        .with(pointPath("M03", "M03P06", "runBoxes.0"),
                              Value::map({{"initialPoint", "M03P05"}, {"initialStatus", 0}, {"inPoint", true}}))};
  client.open(kStageView, {.mapId = "M03"}).run(2);
  EXPECT_TRUE(client.shows("Catch me!"));
  client.player().set("player.level", kLocked + 1);
  client.run(2);
  EXPECT_TRUE(client.shows("Catch me!"));
}

/// Touches a node at sixteen points, and returns how many of these touches the node receives.
int touchesReceived(Node& node) {
  // Sixteen points in four columns and four rows.
  constexpr int kFinger = 7, kLines = 4;
  Stage& stage = *node.stage();
  const Rect all = node.worldBounds();
  int own = 0;
  for (int i = 0; i < kLines * kLines; ++i) {
    // Turns a line from 0 to 3 into an offset from the middle, as a part of the size: -0.2625,
    // -0.0875, 0.0875 and 0.2625. So the touches stay within the inner half or so of the node,
    // where a finger would aim.
    const auto aside = [](int line) { return 0.7f * ((static_cast<float>(line) + 0.5f) / kLines - 0.5f); };
    const Vec2 at{all.center().x + all.size().width * aside(i % kLines),
                  all.center().y + all.size().height * aside(i / kLines)};
    stage.touch({.id = kFinger, .at = at});
    // The touch may be held by a child of the node, so the search climbs the parents. If nobody
    // holds it or another node does, it ends at nullptr and isn't counted.
    const Node* holder = stage.holder(kFinger);
    while (holder && holder != &node) holder = holder->parent();
    own += holder == &node;
    // Canceling frees the finger for the next point and ends the touch without a tap, which might
    // open a view and spoil the rest.
    stage.touch({.id = kFinger, .phase = Touch::Phase::Canceled, .at = at});
  }
  return own;
}

TEST(TheMap, LeavesAllPointsAndBoxesInReach) {
  TestClient client{finishedCampaign(3)};
  int points = 0, hidden = 0, boxes = 0;
  // A node that isn't there is skipped and not counted, because many points have no box. The
  // totals at the end of the test reveal nodes that are missing by mistake.
  const auto checkReach = [&](const std::string& name, int fingers, int& count) {
    Node* node = client.hand().find(name);
    if (!node) return;
    // Of sixteen touches a normal point has to receive at least 12, while boxes and hidden points
    // need 15.
    EXPECT_GE(touchesReceived(*node), fingers) << name;
    ++count;
  };
  for (const std::string& map : client.player().world().config().getKeysOfTable("StageMap")) {
    if (!map.starts_with("M")) continue;
    client.open(kStageView, {.mapId = map}).run(4);
    checkReach(map + "H01", 15, hidden);
    for (int point = 1; point <= 8; ++point) {
      const std::string name = map + "P0" + std::to_string(point);
      checkReach(name, 12, points);
      checkReach("box_" + name, 15, boxes);
    }
  }
  // Ten maps with eight points each, and one hidden point on each map.
  EXPECT_EQ(points, 80);
  EXPECT_EQ(hidden, 10);
  EXPECT_EQ(boxes, 19) << "two more boxes have wandered to other points";
}

TEST(AHiddenPoint, IsAnimatedOnlyTheFirstTime) {
  TestClient client{finishedCampaign(0)};
  // Looks at every frame for two seconds (60 frames of 1/30 s), because the node is small only for
  // a moment. It may not exist in the first frames, hence the check for nullptr.
  const auto isAnimated = [&client](const std::string& map) {
    client.client().scene().pushView(Route::to(kStageView, {.mapId = map}));
    bool small = false;
    for (int frame = 0; frame < 60; ++frame) {
      client.run(1 / 30.0f);
      const Node* scene = client.hand().find(map + "H01");
      small = small || (scene && scene->scale().x < 1);
    }
    return small;
  };
  EXPECT_TRUE(isAnimated("M02"));
  EXPECT_FALSE(isAnimated("M01"));
  EXPECT_FALSE(isAnimated("M02"));
}

TEST(AHiddenPoint, AppearsWhenTheMapIsPassed) {
  TestClient client{finishedCampaign(3)};
  const BaseStageMap& map = *client.client().get<StageSystem>().getMapById("M03");
  // The news must exist before the map is opened and be gone afterwards, so the order of these
  // checks can't be changed.
  EXPECT_TRUE(StageWayWidget::hasNews(client.client(), map));
  client.open(kStageView, {.mapId = "M03", .won = true}).run(2);
  checkLayout(client, "won-map");
  EXPECT_TRUE(client.shows("M03H01"));
  EXPECT_EQ(client.text("btn_fight.what"), "Gala") << "all chapters are passed";
  EXPECT_FALSE(StageWayWidget::hasNews(client.client(), map));
  // Unlike the news, this mark stays after the map has been seen. It goes away when the hidden
  // point itself is won.
  const auto isMarked = [&client] { return hasRedPoint(client.hand().require("M03H01.disc")); };
  EXPECT_TRUE(isMarked()) << "the red point on the arrow has led here";
  client.player().set(pointPath("M03", "M03H01", "isPass"), true);
  client.run(1);
  EXPECT_FALSE(isMarked());
}

TEST(AHiddenPoint, PromisesNoSweep) {
  // Three stars are what makes other points ready for a sweep, so the hidden point gets them here
  // and still must not offer one.
  TestClient client{finishedCampaign(3).with(pointPath("M01", "M01H01", "stars"), 3)};
  client.open(kStagePointDetailView, {"M01H01"}).run(1);
  EXPECT_FALSE(client.shows("you can sweep it"));
}

TEST(APointsCard, PromisesNoHeroWhomThePlayerHas) {
  // Each call makes its own client, and the rewards are copied out of the summary, so the two
  // players can't influence each other.
  const auto promisesHero = [](const NewPlayer& player) {
    TestClient client{player};
    World& world = client.client().world();
    const Rewards rewards = PointSummary::of(world, *world.get<Stages>().getPointById("M01P06")).rewards;
    return std::ranges::find(rewards, RewardType::kHero, &Reward::type) != rewards.end();
  };
  EXPECT_TRUE(promisesHero(newPlayer()));
  EXPECT_FALSE(promisesHero(newPlayer().with(heroPath("H015"), Value::map({{"level", 1}, {"quality", 10}}))));
}

TEST(AVictory, NamesOnlyMissingStars) {
  // A star counts as won if the first child of its place isn't grey.
  const auto isLit = [](const auto& place) { return !place->children().front()->gray(); };
  TestClient client{finishedCampaign(3).with(pointPath("M01", "M01P02", "stars"), 2)};
  for (const auto& [point, lacks] : {std::pair{"M01P02", true}, {"M01P03", false}}) {
    // The new victory has one star in both cases. What the view offers has to depend on the stars
    // held since before: two at M01P02 and three at M01P03.
    client.open(kStageWinView, {.pointId = point, .stars = 1}).run(1.5);
    EXPECT_EQ(client.shows("Next star: "), lacks) << testing::PrintToString(client.texts());
    EXPECT_EQ(client.shows("Once more"), lacks) << point;
    const auto& stars = client.hand().require("main.card.stars").children();
    EXPECT_EQ(std::ranges::count_if(stars, isLit), lacks ? 2 : 3) << "those of earlier victories, too";
    client.client().scene().popups().closeAllPopups();
    client.run(1);
  }
}

TEST(ABoxWithSeveralRewards, ShowsTheRewardOfItsNextOpening) {
  TestClient client{newPlayer().with(wonUpTo("M04P02"))};
  const BaseStagePoint& point = *client.client().world().get<Stages>().getPointById("M04P02");
  std::vector<Rewards> promised, given;
  for (int times = 0; times < 3; ++times) {
    // The promise is noted before the box is opened, since the opening moves the box on to its
    // next reward.
    promised.push_back(contentOf(client.client().world(), *point.getBox()).rewards);
    client.client().get<StageSystem>().requestOpenPointBox("M04P02");
    client.wait("getRewardView").run(1).tap("btn_ok").run(1);
    // The rewards of the three openings are numbered from 1 in the table, so the first turn
    // compares with M04P02_Box1.
    given.push_back(client.client().world().get<RewardSystem>().getContent("M04P02_Box" + std::to_string(times + 1)));
  }
  // Compares the written fields, so that amounts and codes are all included and a failure shows
  // them.
  for (std::size_t i = 0; i < given.size(); ++i) EXPECT_EQ(writeFields(promised[i]), writeFields(given[i])) << i;
}

TEST(TheEliteCampaign, GivesDiamondsEveryDayOnceItIsWon) {
  TestClient game{finishedCampaign(3, true)};
  game.open(kStageView, {.mapId = "E02"}).run(2);
  game.savePictureIfWanted("gala.png");
  // The other gifts of the map are taken first, so that the diamonds are the one thing still
  // waiting in the next check.
  game.tap("btn_gifts").wait("getRewardView").run(1).tap("btn_ok").run(1);
  const auto& elite = dynamic_cast<const EliteStageMap&>(*game.client().get<StageSystem>().getMapById("E02"));
  EXPECT_TRUE(hasSomethingToTake(elite)) << "the arrows on other maps have a red point for it";
  const std::int64_t prisms = game.player().world().get<Bag>().count("IR_Diamond");
  game.tap("btn_diamond").wait("getRewardView");
  // Two diamonds for each map of the elite campaign. With ten maps one tap would give 20, not just
  // the 2 of the open map.
  const std::int64_t diamonds = 2 * elite.getOwner().getMapCount();
  EXPECT_EQ(game.player().world().get<Bag>().count("IR_Diamond"), prisms + diamonds) << "the diamonds of all maps";
  EXPECT_FALSE(hasSomethingToTake(elite));
  EXPECT_EQ(diamondsOf(game.client().world(), elite).rewards[0].amount, diamonds)
      << "the popup names the diamonds of all maps";
}

/// The elite campaign promises hero pieces, so each first victory there must give some.
TEST(TheEliteCampaign, GivesHeroPiecesForEachFirstVictory) {
  TestClient game{finishedCampaign(3)};
  const auto& rewards = game.client().world().get<RewardSystem>();
  // Over an empty table the loop would check nothing and the test would still pass, hence
  // `notEmpty`.
  for (const std::string& id : notEmpty(testConfig().getKeysOfTable("StagePoint"))) {
    const Value& point = testConfig().getRecordById("StagePoint", id);
    if (point["Type"].view() != StageType::kElite) continue;
    // The point holds only the id of its reward, which has to be resolved into single rewards. One
    // of them with a code for pieces is enough.
    const Rewards first = rewards.getContent(point["FirstKillReward"].text());
    EXPECT_TRUE(std::ranges::any_of(first, [](const Reward& one) { return one.code.starts_with("IM_FH"); })) << id;
  }
}

/// Enemies and rewards can both be tapped for their names.
TEST(PointDetails, NameEnemiesAndRewardsOnATap) {
  TestClient game{finishedCampaign(3)};
  game.open(kElitePointDetailView, {"E01P01"}).run(1);
  const Node& faces = *game.hand().find("main.enemies");
  for (const auto& [face, name] : {std::pair{0, "Brenic"}, {1, "Crate"}}) {
    // The faces are reached by their order in the row, 0 and 1, and tapped at their middle like a
    // player would.
    game.hand().tap(faces.children()[static_cast<std::size_t>(face)]->worldBounds().center());
    EXPECT_TRUE(game.run(0.5).shows(name)) << name;
  }
  game.client().scene().popups().closeAllPopups();
  game.run(1).open(kStageBadgeView).run(1).tap("Lamp Cup pin").wait("rewardBoxView");
}

TEST(TheEliteCampaign, WaitsForTheMainCampaign) {
  // Level 12 is enough for the third map of the Gala, so the missing third chapter of the main
  // campaign is the one thing that holds the player back.
  TestClient game{newPlayer().with("player.level", 12).with(wonUpTo("M02P08")).with(wonUpTo("E02P04"))};
  game.open(kStageView, {.stageType = "ELITE"}).run(2);
  checkLayout(game, "gala-waits");
  EXPECT_EQ(game.text("next.name"), "3 · Song on Credit") << "the map is passed";
  EXPECT_EQ(game.text("next.ahead"), "Finish chapter 3 of The Play first.");
  game.tap("btn_fight").run(2);
  EXPECT_EQ(game.text("title.name"), "3 · Song on Credit");

  World& world = game.client().world();
  // Passing all lessons and using up all shows removes the other pastimes. If the Gala were a
  // possible suggestion, it would have to come now.
  for (const auto& map : world.get<StagePractices>().maps())
    for (const auto& lesson : map.points)
      game.player().set(protocol::practice::pointPath(map.id, lesson->getId()), Value::map({{"passed", true}}));
  for (const std::string& show : SpStages(world).getStageIds())
    game.player().set(protocol::spstage::stagePath(show, "used"), 99);
  game.run(1);
  EXPECT_EQ(suggestMeanwhile(world, *world.get<Stages>().getStage(StageType::kMain)).name, "Task_Title")
      << "the elite campaign waits for the main one, so it must not be suggested";
}

TEST(TheEliteCampaign, GreysTheFightButtonWithoutTries) {
  TestClient game{finishedCampaign(3, true)};
  // A button that can't be used is drawn grey, so its colour stands for its state.
  const auto isEnabled = [&game](const char* button) { return !game.hand().require(button).gray(); };
  game.open(kStageView, {.stageType = "ELITE"}).run(2);
  EXPECT_TRUE(isEnabled("btn_fight"));
  // All tries of the day are used at the last point, which is the one that the map offers when
  // everything is won.
  game.player().set(pointPath("E10", "E10P04", "times"), 3);
  game.run(0.5);
  EXPECT_FALSE(isEnabled("btn_fight"));
  // A missing star is a reason to fight again. Even so the win view must keep its button grey,
  // because there are no tries left.
  game.player().set(pointPath("E10", "E10P04", "stars"), 2);
  game.run(0.5).open(kStageWinView, {.pointId = "E10P04", .stars = 2}).run(1);
  EXPECT_FALSE(isEnabled("main.btn_again"));
}

TEST(TheEliteCampaign, SellsOnlySomeTriesADay) {
  // The three tries are used in both cases. After two purchases another can still be bought, and
  // after three the button has to be grey.
  const auto isEnabled = [](int bought) {
    TestClient game{finishedCampaign(3, true)
                        .with(pointPath("E01", "E01P01", "times"), 3)
                        .with(pointPath("E01", "E01P01", "resetTimes"), bought)};
    game.open(kMainStageWipeView, {.pointId = "E01P01", .wipeTimes = 3, .rewardItems = {{}}}).run(2);
    return !game.hand().require("main.btn_again").gray();
  };
  EXPECT_TRUE(isEnabled(2));
  EXPECT_FALSE(isEnabled(3));
}

TEST(TheMap, AnimatesOnlyPointsThatHaveJustOpened) {
  TestClient game{newPlayer().with("player.level", 20).with(wonUpTo("M01P07"))};
  // M01P08 is already open when the player enters the game, so it counts as known and must not be
  // animated later.
  game.client().world().dispatch(EVT_ENTER_GAME);
  const auto isAnimated = [&game](const char* map, const char* point) {
    game.open(kStageView, {.mapId = map}).run(0.2);
    // Shortly after the map opens an animated point is still smaller than its full size. Two
    // seconds later it must have reached exactly 1, whether it was animated or not.
    const bool small = game.hand().require(point).scale().x < 1;
    game.run(2);
    EXPECT_EQ(game.hand().require(point).scale().x, 1) << point;
    return small;
  };
  EXPECT_FALSE(isAnimated("M01", "M01P08")) << "the point was already open";
  // Winning the last point opens the first one of the next map, and this happens during the game,
  // unlike the point above.
  game.player().set(pointPath("M01", "M01P08", "isPass"), true);
  game.run(1);
  EXPECT_TRUE(isAnimated("M02", "M02P01")) << "the first point of a map is animated, too";
}

/// The hero on the map must not hide a box, so at some points the hero stands beside the point.
TEST(TheMap, LetsTheHeroHideNoBox) {
  TestClient game{newPlayer().with("player.level", 20)};
  // The map is opened again for each of the eight places where the hero can stand, since each
  // victory moves the hero on.
  for (int next = 1; next <= 8; ++next) {
    game.open(kStageView, {.mapId = "M01"}).run(2);
    // The node's origin lies at the hero's feet. The body is taken as 40 wide and 90 high above
    // it: with feet at (100, 50) it covers x from 80 to 120 and y from 50 to 140.
    const Vec2 feet = game.hand().require("hero").toWorld({});
    for (const char* chest : {"box_M01P04", "box_M01P06"})
      EXPECT_FALSE(game.hand().require(chest).worldBounds().meets({feet.x - 20, feet.y, 40, 90}))
          << next << " " << chest;
    game.player().set(pointPath("M01", "M01P0" + std::to_string(next), "isPass"), true);
    game.run(0.3);
  }
}

TEST(TheMap, KeepsTheSpeechBubbleClearOfBoxesAndTheNextFight) {
  // Each row names the last victory, which decides where the bubble hangs, and the node that it
  // could cover there.
  for (const auto& [won, beside] : {std::pair{"M09P04", "box_M09P02"}, {"M10P01", "box_M10P03"}, {"M06P05", "next"}}) {
    TestClient game{newPlayer().with("player.level", 60).with(wonUpTo(won))};
    // `won` is a C string, so this constructor takes its first three characters: M09P04 gives the
    // map M09.
    game.run(0.5).open(kStageView, {.mapId = std::string(won, 3)}).run(3);
    EXPECT_FALSE(game.hand().require("bubble").worldBounds().meets(game.hand().require(beside).worldBounds())) << won;
  }
}

/// The player may already have the hero whom a point gives, made from pieces. Then the map must not promise that hero.
TEST(TheMap, PromisesNoHeroWhomThePlayerHas) {
  for (const bool isThere : {false, true}) {
    NewPlayer player = newPlayer().with(wonUpTo("M01P04"));
    // Setting one field is enough to make the hero exist for the player.
    if (isThere) player.with(heroPath("H015", "level"), 1);
    TestClient game{player};
    game.open(kStageView, {.mapId = "M01"}).run(2);
    EXPECT_EQ(game.shows("Selza joins"), !isThere);
    // The other hero's promise must stay in both cases, which shows that only the one already
    // owned is left out.
    EXPECT_TRUE(game.shows("Lisk joins"));
  }
}

TEST(TheHomeButtonOfTheCampaign, HasARedPointWhileAnyRewardWaits) {
  TestClient game{newPlayer().with("player.level", 20)};
  // The rewards are claimed through the service without opening their views, so the home view
  // stays open and its button can be watched all the time.
  auto& service = game.client().get<StageService>();
  // Runs the client first, as the changes are made on the server and reach the button only after a
  // moment.
  const auto hasPoint = [&game] {
    game.run(1);
    return hasRedPoint(game.hand().require("stage_btn"));
  };
  const auto win = [&game](const std::string& map, int points, const char* field, const Value& value) {
    for (int i = 1; i <= points; ++i) game.player().set(pointPath(map, map + "P0" + std::to_string(i), field), value);
  };
  game.open(kHomeView);
  EXPECT_FALSE(hasPoint());
  // Each step makes one kind of reward wait and then claims it. Since the point has to go out in
  // between, no kind can hide behind another.
  win("M01", 3, "stars", 3);
  EXPECT_TRUE(hasPoint()) << "a box for stars";
  service.ask(kOneKeyGetReward, {"M01"});
  EXPECT_FALSE(hasPoint());
  game.player().set(badgePath("badgeTaken", "Badge_Ticket"), 1);
  EXPECT_TRUE(hasPoint()) << "the reward of a badge";
  service.ask(kGetBadgeReward, {"Badge_Ticket"});
  EXPECT_FALSE(hasPoint());
  game.player().set(pointPath("M03", "M03P08", "isPass"), true);
  EXPECT_TRUE(hasPoint()) << "a hero";
  service.ask(kGetHeroPresent, {"Present_1"});
  EXPECT_FALSE(hasPoint());
  // Passing a whole map without new stars brings nothing to claim, so this must not light the
  // button.
  win("M01", 8, "isPass", true);
  EXPECT_FALSE(hasPoint());
  win("E01", 4, "isPass", true);
  EXPECT_TRUE(hasPoint()) << "the diamonds of an elite map";
  // Goes to the map to look at the button of the elite campaign and returns home, because
  // `hasPoint` needs the button there.
  const auto eliteHasPoint = [&game] {
    game.open(kStageView).run(1);
    const bool leads = hasRedPoint(game.client().scene().topView()->view().child("btn_elite"));
    game.open(kHomeView);
    return leads;
  };
  EXPECT_TRUE(eliteHasPoint());
  service.ask(kGetMapDiamond, {"E01"});
  EXPECT_FALSE(hasPoint());
  EXPECT_FALSE(eliteHasPoint());
  // One day in seconds, after which the diamonds claimed above are due again.
  game.clock().advance(24 * 3600);
  EXPECT_TRUE(hasPoint()) << "the diamonds of the next day";
}

TEST(ASweep, CountsWhatActivitiesHaveAddedToItsRuns) {
  TestClient game{finishedCampaign(3)};
  const Rewards gold{{.code = "IR_Gold", .amount = 3000}}, more{{.code = "IR_Gold", .amount = 4567}};
  // The extra rewards belong to the runs by position: the first run has none, the second gets 4567
  // more, and the third has no entry at all. The sum is 3000 + 3000 + 4567 = 10567, and the third
  // run is shown as empty.
  game.open(kMainStageWipeView,
            {.pointId = "M01P01", .wipeTimes = 3, .rewardItems = {gold, gold, {}}, .activityExtraReward = {{}, more}})
      .run(3);
  EXPECT_TRUE(game.shows(GameStyle::amountText(3000 + 3000 + 4567)));
  EXPECT_TRUE(game.shows("Nothing to carry home."));
}

TEST(DoubledRewards, LeaveOutFirstVictories) {
  TestClient game{finishedCampaign(3).with(pointPath("E01", "E01P01", "stars"), 3)};
  // The doubled rewards come for three days in every eighth week.
  for (int day = 0; day < 70 && resourceRate(game.client().world(), StageType::kElite) == 1; day += 3) {
    // Steps of three days can't jump over a period of three days, and 70 days are more than eight
    // weeks. If the rate still stayed at 1, the next expectation would fail, as it needs the
    // doubled gold.
    game.clock().advance(3 * 24 * 3600);
    game.run(0.5);
  }
  const Value swept = game.server().request(game.client().roleId(), kWipeStage, Value::map({{"pointId", "E01P01"}}));
  // The normal amount is 820, so the sweep has to give 1640.
  EXPECT_EQ(swept["data"]["rewardGold"].integer(), 2 * 820);
  // E01P01 was won before and is doubled. E01P02 has not been won, because the player was made
  // without the elite campaign, so its next victory would be a first one.
  for (const auto& [point, doubles] : {std::pair{"E01P01", true}, {"E01P02", false}}) {
    game.open(kElitePointDetailView, {point}).run(1);
    EXPECT_EQ(game.shows("main.double"), doubles) << point;
    game.client().scene().popups().closeAllPopups();
    game.run(1);
  }
  // Two runs with two items each add up to 4.
  const Rewards paint{{.code = "IM_QualityUp", .amount = 2}};
  const Rewards exp{{.code = "IR_Exp", .amount = 9}};
  game.open(kMainStageWipeView,
            {.pointId = "E01P01", .wipeTimes = 2, .rewardItems = {paint, paint}, .extraReward = exp});
  EXPECT_EQ(std::ranges::count(game.run(5).texts(), "\u00D7 2"), 3)
      << "in the title and at each fight, but neither at the extra experience nor at the sum";
}

/// A team of the elite campaign has four heroes. From a larger main team the game chooses the strongest four by itself.
TEST(TheEliteCampaign, TakesTheStrongestOfALargeTeam) {
  Value six = Value::map();
  NewPlayer player = finishedCampaign(3, true);
  for (const char* hero : {"H002", "H007", "H008", "H009", "H012", "H014"}) {
    six.set(std::to_string(six.size() + 1), hero);
    // All six are equally strong by their records, so the choice of four can't rest on a hero who
    // is plainly weaker.
    player.with(heroPath(hero), Value::map({{"level", 60}, {"quality", 40}, {"star", 3}}));
  }
  TestClient game{player.with("player.teams.MAIN.waves", Value::list({six}))};
  game.client().get<StageSystem>().requestEnter("E01P01");
  // Reaching the battle is the whole check: the request has to go through without an editor
  // opening for a team of six.
  game.wait("battlePlayer");
}

TEST(AHeroPresent, SaysWhenTheHeroComes) {
  TestClient game{newPlayer().with(wonUpTo("M01P01"))};
  game.open(kStageView, {.mapId = "M01"}).run(2);
  EXPECT_EQ(game.text("btn_present.closed.words"), "Win 3-8");
  game.tap("btn_present").run(0.5);
  EXPECT_TRUE(game.shows("Joins you once The Play 3-8 is won.")) << testing::PrintToString(game.texts());
  // The hero is added while the present is still closed. The map is opened again because the
  // button has to show other contents now.
  game.player().set(heroPath("H012"), Value::map({{"level", 1}}));
  game.open(kStageView, {.mapId = "M01"}).run(2);
  EXPECT_TRUE(game.text("btn_present").starts_with("Snippets"))
      << "the player already has the hero, so the present is hero pieces";
}

TEST(Badges, AreAnnouncedBelowTheTitle) {
  TestClient client({}, {.loggedIn = false});
  // The badges below have to arrive during the session, so the player logs in first and gets them
  // afterwards.
  client.tap("That is me").tap("Raise the curtain").wait("homeView");
  for (const char* badge : {"Badge_Spoon", "Badge_Tag"})
    client.player().set(badgePath("badgeTaken", badge), client.player().world().serverMillis() / 1000);
  client.run(0.5).open(kStageView).wait("New among your Keepsakes").run(0.5);
  // The tip's upper edge may reach at most 4 units above the title's lower edge, so the two texts
  // don't cover each other.
  EXPECT_LE(client.hand().find("tip")->worldBounds().top(), client.hand().find("title")->worldBounds().y + 4);
}

TEST(Badges, AreAnnouncedAfterNewHeroes) {
  TestClient client({}, {.loggedIn = false});
  client.tap("That is me").tap("Raise the curtain").wait("homeView");
  // The badge comes before the hero, which is the opposite of the order in which they must be
  // shown. So the order can't come from the time of arrival.
  client.player().set(badgePath("badgeTaken", "Badge_Lamp"), client.player().world().serverMillis() / 1000);
  client.client().get<StageSystem>().noteNewHeroes({{.type = RewardType::kHero, .code = "H026"}});
  // The news of the badge may follow only after the view of the hero has been closed.
  client.run(0.5).open(kStageView).wait("recruitShowHeroView").run(4).tap("Lovely").wait("New among your Keepsakes");
}

TEST(Badges, AreAnnouncedOnceTheNewsOfAnOpenDoorIsClosed) {
  // The player logs in one victory before the end of M02. The last one is added during the
  // session, so that the newly opened door counts as news.
  TestClient client(newPlayer().with(wonUpTo("M02P07")), {.loggedIn = false});
  client.tap("That is me").tap("Raise the curtain").wait("homeView");
  setWon(client.player(), "M02P08", 1);
  client.player().set(badgePath("badgeTaken", "Badge_Lamp"), client.player().world().serverMillis() / 1000);
  client.run(0.5).open(kStageView).wait("newFunctionView").run(1.5);
  // The badge was won at the same time, but its message has to wait, as it would otherwise pass
  // unseen behind the open view.
  EXPECT_FALSE(client.shows("New among your Keepsakes"));
  client.tap("btn_close").wait("New among your Keepsakes");
}

/// A new badge is news only until the player logs in again.
TEST(Badges, AreNotAnnouncedAgainAfterALogin) {
  // Taking the badges also empties the list, so a second call returns only what has come since.
  const auto won = [](TestClient& client) { return client.client().get<StageBadgeSystem>().takeNewBadges(); };
  TestClient client({}, {.loggedIn = false});
  client.tap("That is me").tap("Raise the curtain").wait("homeView");
  // All players get the first badge, so it is no news.
  for (const char* badge : {"Badge_Ticket", "Badge_Lamp"})
    client.player().set(badgePath("badgeTaken", badge), client.player().world().serverMillis() / 1000);
  client.run(0.5);
  EXPECT_EQ(won(client), std::vector<std::string>{"Badge_Lamp"});
  // The server still knows both badges after the restart. The new login must take them as old ones
  // and not fill the list again.
  client.client().reboot();
  client.tap("Raise the curtain").wait("homeView");
  EXPECT_TRUE(won(client).empty());
}

}  // namespace
}  // namespace qel
