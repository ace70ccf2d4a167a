// The hard campaign: points where two teams fight one after the other, from the map to the rewards.
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/Stage.h"
#include "legs/GameConfigs.h"
#include "protocol/develop.h"
#include "protocol/stage.h"
#include "qel/gameplay/common/LostFightView.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/stage/controller/PointSummary.h"
#include "qel/gameplay/stage/controller/StageFights.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "qel/gameplay/stage/model/HardStagePoint.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"
#include "support/AutoBattle.h"
#include "support/HasRedPoint.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::stage;

/// A player for whom the hard campaign is open, with nine heroes who win there.
NewPlayer veteran() {
  // The point names are built from one digit, so `i` from 1 to 8 gives M01P01 to M01P08. Later
  // `with` calls of a test are applied on top of this state and can replace parts of it.
  return newPlayer().with("player.level", 50).with([](PlayerData& player) {
    for (int i = 1; i <= 8; ++i) player.set(pointPath("M01", "M01P0" + std::to_string(i), "stars"), 3);
    // Each hero is set as a whole record. A test that wants a weaker hero therefore has to set the
    // same path again after `veteran()`, as CountTheDefeatedHeroesOfBothFights does.
    for (const char* hero : {"H002", "H007", "H008", "H009", "H012", "H014", "H015", "H019", "H026"})
      player.set(protocol::develop::heroPath(hero),
                 Value::map({{"level", 100}, {"quality", 43}, {"star", 7}, {"exp", 0}, {"expPool", 0}}));
  });
}

TEST(HardStages, AreWonByTwoTeamsAndGiveTheirRewards) {
  TestClient game(veteran());
  setAutoBattle(game, true);
  const ChangedFields early("UnlockSystem", "Auto_Battle", "Condition", Value::map());
  game.open(kStageView, {.stageType = "HARD"}).run(2);
  game.tap("next.btn_fight").wait(kHardPointDetailView.name).run(1).tap("panel2").run(1);
  // The locks explain why a reward is still closed. They are tapped before the fight, because the
  // victory below opens the first reward.
  game.tap("firstreward.lock").run(0.5);
  EXPECT_TRUE(game.shows("Win here first."));
  game.run(4).tap("starreward.lock").run(0.5);
  EXPECT_TRUE(game.shows("Fewer than 2 fold")) << "what all three stars need";
  auto& configs = game.client().world().get<GameConfigs>();
  // While battles are forbidden, the start button must leave the player in the detail view. The
  // flag is taken back at once, since the rest of the test needs the same button to work.
  configs.set("forbiddenBattle", true);
  EXPECT_EQ(game.tap("btn_start").run(1).viewName(), kHardPointDetailView.name);
  configs.set("forbiddenBattle", false);
  game.tap("btn_start").wait(kHardStageEmbattleView.name).run(1);

  // A hero can be in only one of the two teams.
  EXPECT_TRUE(game.shows("editors.moon"));
  const Team saved = TeamRules(game.client().world()).inUse(TeamType::kHard);
  // Waves map places to hero ids, so this is the hero at the first place of the first team. It
  // requires a team that isn't empty, because `begin()` is dereferenced without a check.
  const std::string taken = saved.getWaves()[0].begin()->second;
  // The open editor belongs to the second team, so a hero of the first one has to be refused with
  // a message and must not become a member.
  game.tap("hero_" + taken).run(0.3);
  EXPECT_TRUE(game.shows("This hero plays in fight 1."));
  EXPECT_FALSE(game.shows("member_" + taken));
  for (const auto& [place, hero] : saved.getWaves()[1]) EXPECT_TRUE(game.shows("hero_" + hero)) << hero;

  game.tap("btn_save").wait("battlePlayer");
  // Two battles are played between the save and this view, so the test polls for the view on top
  // instead of waiting for a node.
  game.hand().waitFor([&] { return game.viewName() == "stageWinView"; }, "stageWinView", 400);
  // Each of the two battles reports its own end. The fight was saved in the second team's editor,
  // which is why the request to enter names index 2.
  ASSERT_EQ(game.sent(kFinishHardStage).size(), 2u);
  EXPECT_EQ(game.sent(kEnterHardStage)[0]["selectIndex"].integer(), 2);
  game.run(1).tap("main.btn_ok").run(2);
  // The rewards may or may not raise the player's level. The extra view is closed if it came, as
  // it would lie above the detail view.
  if (game.viewName() == "playerLevelupView") game.tap("main");
  game.wait(kHardPointDetailView.name).run(1).tap("firstreward.btn_get").wait("getRewardView");
  EXPECT_TRUE(game.player().at(pointPath("H01", "H01P01", "firstRewarded")).present());
}

TEST(HardStages, HaveTheirOwnMusic) {
  // The first three rows are points of the main campaign, which pin down that the hard point's
  // music differs from theirs.
  const std::pair<const char*, const char*> fights[] = {{"M01P07", "Mus_Battle_1"},
                                                        {"M01P08", "Mus_Battle_4"},
                                                        {"M02P01", "Mus_Arena_Battle"},
                                                        {"H01P01", "Mus_Battle_2"}};
  // Every row gets a fresh client, so no battle or music of the row before is left. Winning up to
  // M01P08 is needed for M02P01.
  for (const auto& [point, music] : fights) {
    TestClient game(veteran().with(wonUpTo("M01P08")));
    game.client().get<StageFights>().enter(point);
    EXPECT_EQ(game.wait("battlePlayer").client().get<Audio>().currentMusic(), music) << point;
  }
}

TEST(HardStages, BeginWithTheSameTeamAsBefore) {
  TestClient game(veteran());
  // The cast to a reference throws if H01P01 is no hard point, so the test stops here rather than
  // at a misleading expectation later.
  auto& point = dynamic_cast<HardStagePoint&>(*game.client().world().get<Stages>().getPointById("H01P01"));
  // The index is set in the client's model before any view opens. The editor and then the request
  // to enter have to take it over: 2 goes in, and `selectIndex` 2 comes out.
  point.setStartBattleIndex(2);
  game.open(kStageView, {.stageType = "HARD"}).run(1).tap("btn_team").wait(kHardStageEmbattleView.name).run(1);
  game.tap("btn_save").wait("battlePlayer");
  EXPECT_EQ(game.sent(kEnterHardStage)[0]["selectIndex"].integer(), 2);
}

TEST(HardStages, LeadBackToTheRankingFromARecordedFight) {
  TestClient game(veteran());
  setAutoBattle(game, true);
  game.open(kStageView, {.stageType = "HARD"}).run(1);
  // The fight is won first, without the map's buttons, so that the ranking has a recorded fight to
  // play.
  game.client().get<StageSystem>().requestEnter("H01P01");
  game.hand().waitFor([&] { return game.viewName() == "stageWinView"; }, "stageWinView", 400);
  game.run(1).tap("main.btn_ok").run(2);
  if (game.viewName() == "playerLevelupView") game.tap("main");
  game.wait(kHardPointDetailView.name).run(1).tap("btn_rank").wait("StagePointRankView").run(1);
  game.tap("btn_team1").wait("battlePlayer");
  // It doesn't matter how the recording ends. Waiting for any other view lets the next check tell
  // where the player has landed.
  game.hand().waitFor([&] { return game.viewName() != "battlePlayer"; }, "the end", 400);
  game.run(2);
  EXPECT_EQ(game.viewName(), "StagePointRankView");
  // The ranking is left with the Back key and the rest of the way with the button, so the views
  // below must have survived the recorded battle.
  game.client().stage().key(Key::Back);
  game.run(1).tap("btn_back").wait(kStageView.name).run(1);
  EXPECT_TRUE(game.text("title.name").starts_with("Storm")) << game.text("title.name");
}

/// After the last point of a map the next map opens, so its button to the map before needs a red point while rewards
/// wait there.
TEST(HardStages, LeadToUnclaimedRewardsOnAnotherMap) {
  // Three points with three stars make nine stars, which covers the entries 3, 6 and 9 of
  // `starRewards`. None of these points has `firstRewarded` set, so something is left to claim on
  // H01.
  TestClient game(veteran().with([](PlayerData& player) {
    for (int i = 1; i <= 8; ++i) player.set(pointPath("M02", "M02P0" + std::to_string(i), "stars"), 3);
    for (const char* point : {"H01P01", "H01P02", "H01P03"}) player.set(pointPath("H01", point, "stars"), 3);
    player.set(mapPath("H01") + ".starRewards", Value::list({3, 6, 9}));
  }));
  game.open(kStageView, {.stageType = "HARD", .mapId = "H02"}).run(1);
  // The button is looked up at each call, because the test changes the map in between and a node
  // kept from before might be gone.
  const auto hasPoint = [&game] { return hasRedPoint(game.hand().require("btn_prev")); };
  EXPECT_TRUE(hasPoint());
  game.tap("btn_prev").run(1).tap("btn_gifts").wait("getRewardView").run(0.5).tap("Lovely").run(1);
  EXPECT_FALSE(game.shows("btn_gifts"));
  game.tap("btn_next").run(1);
  EXPECT_FALSE(hasPoint());
}

// So much stamina that none recovers by itself.
constexpr std::int64_t kStamina = 500;
// Reads the player's data on the server rather than the client's copy, so the count is also right
// while the client is offline.
std::int64_t stamina(TestClient& game) { return game.player().world().get<Bag>().count("IR_Power"); }

TEST(HardStages, PayStaminaBackWhenThereIsNoResult) {
  TestClient game(veteran().withItem("IR_Power", kStamina));
  game.client().get<StageFights>().enter("H01P01");
  game.wait("battlePlayer");
  EXPECT_EQ(stamina(game), kStamina - 12);
  // A second client of the same server logs in while the first battle has no result. Nothing else
  // happens between the two checks, so this login brings the stamina from 488 back to 500.
  const TestClient again({}, {.sharesServerOf = &game});
  EXPECT_EQ(stamina(game), kStamina);
}

/// Plays both battles of a hard point while the server can't be reached. After each battle the player logs in again,
/// and with `goesOn` then begins the second team's battle.
void fightWithoutAConnection(bool goesOn) {
  // The player logs in by hand here, because the test later goes through the same login views
  // again after losing the connection.
  TestClient game({}, {.loggedIn = false});
  game.wait("loginView").tap("That is me").tap("Raise the curtain").wait("homeView");
  // The veteran's state is applied to the running player, since the client was created without
  // one. The short run afterwards lets the client receive it.
  veteran().withItem("IR_Power", kStamina).apply(game.player());
  game.run(1);
  setAutoBattle(game, true);
  const ChangedFields early("UnlockSystem", "Auto_Battle", "Condition", Value::map());
  // The connection is cut only after the battle has begun, so that entering still reaches the
  // server. The long run lets the battle end offline, and the new login then brings up the popup
  // about the kept result.
  const auto loseConnection = [&game] {
    game.wait("battlePlayer").setReachable(false);
    game.run(300).tap("To the entrance");
    game.setReachable(true);
    game.tap("Try again").tap("Raise the curtain").wait("Late applause");
  };
  const auto passed = [&game] { return game.client().world().get<Stages>().isPass("H01P01"); };

  // The fight begins with the second team.
  game.client().get<StageFights>().enter("H01P01", 2);
  loseConnection();
  EXPECT_FALSE(passed());
  game.run(1);
  // After one kept result the popup asks whether the other team shall fight. Both answers must
  // leave the full 500 of stamina at this moment.
  game.tap(goesOn ? "Send them in" : "Not now").run(2);
  EXPECT_EQ(stamina(game), kStamina) << "the stamina is paid only when both teams have fought";
  if (!goesOn) {
    EXPECT_FALSE(game.shows("battlePlayer"));
    // The client keeps the result under a key of the role's id and the time when the player was
    // made. Refusing the second fight must clear that entry.
    const std::string made = game.player().at("player.createTime").text();
    EXPECT_EQ(game.client().storage().text(game.client().roleId() + "_StageResult@" + made), "")
        << "the question doesn't come again";
    return;
  }
  loseConnection();
  EXPECT_EQ(game.viewName(), "alertView") << "players claim the rewards of a hard point later";
  EXPECT_TRUE(passed());
  // The costs are taken once for both battles: 500 - 12 = 488.
  EXPECT_EQ(stamina(game), kStamina - 12);
}
TEST(HardStages, KeepBothResultsWithoutAConnection) { fightWithoutAConnection(true); }
TEST(HardStages, CostNothingWhenTheSecondTeamDoesNotFight) { fightWithoutAConnection(false); }

TEST(HardStages, CountTheDefeatedHeroesOfBothFights) {
  // Place 4 stays free in both teams. H011 isn't one of the veteran's heroes and is added below.
  const Value two = Value::list({Value::map({{"1", "H011"}, {"2", "H002"}, {"3", "H007"}, {"5", "H026"}}),
                                 Value::map({{"1", "H009"}, {"2", "H014"}, {"3", "H015"}, {"5", "H019"}})});
  // Three of the four heroes of the first team become weak, while H026 keeps level 100 and can
  // still win the fight for them.
  const Value weak = Value::map({{"level", 1}, {"quality", 10}, {"star", 1}});
  TestClient game(veteran().with("player.teams.HARD.waves", two).with([&weak](PlayerData& player) {
    for (const char* hero : {"H011", "H002", "H007"}) player.set(protocol::develop::heroPath(hero), weak);
  }));
  setAutoBattle(game, true);
  const ChangedFields early("UnlockSystem", "Auto_Battle", "Condition", Value::map());
  // The first team begins, so its fallen heroes have to be remembered through the second battle
  // until the win view names them.
  game.client().get<StageFights>().enter("H01P01", 1);
  game.hand().waitFor([&] { return game.viewName() == "stageWinView"; }, "stageWinView", 400);
  game.run(1);
  EXPECT_TRUE(game.shows("Durrick")) << testing::PrintToString(game.texts());
}

TEST(HardStages, PromiseNoRewardThatWasClaimed) {
  TestClient game(veteran().with(pointPath("H01", "H01P01", "stars"), 1));
  // Opens the win view anew at each call, because the player's data changes between the two calls.
  const auto hasReward = [&game] {
    game.open(kStageWinView, {.pointId = "H01P01", .stars = 1}).run(1.5);
    return game.shows("Your reward waits");
  };
  EXPECT_TRUE(hasReward());
  game.player().set(pointPath("H01", "H01P01", "firstRewarded"), true);
  game.run(0.5);
  EXPECT_FALSE(hasReward());
}

TEST(ThePausePopup, SaysWhatLeavingCosts) {
  // The price is the part that isn't given back. H01P01 costs 12 and returns 8, which leaves 4.
  const std::pair<const char*, int> prices[] = {{"H01P01", 4}, {"E01P01", 4}, {"M01P08", 2}};
  for (const auto& [point, price] : prices) {
    TestClient game(veteran().with(wonUpTo("M02P08")).withItem("IR_Power", kStamina));
    game.client().get<StageFights>().enter(point);
    game.wait("btn_pause").run(1).tap("btn_pause").wait("battlePauseView").run(1);
    EXPECT_TRUE(game.shows("Leaving costs " + std::to_string(price) + " Pep.")) << point;
    game.tap("btn_leave").wait("NewStageLoseView");
    EXPECT_EQ(stamina(game), kStamina - price) << point;
  }
}

TEST(HardStages, SayHowMuchStaminaADefeatGivesBack) {
  TestClient game(veteran());
  game.open(kNewStageLoseView, {.pointId = "H01P01"}).run(1);
  EXPECT_TRUE(game.shows("A lost fight gives Pep back: 8 of 12."));
}

TEST(HardStages, AdviseBothTeamsAfterADefeat) {
  TestClient game(veteran().withItem("IR_Gold", 3'000'000).withItem("IM_QualityUp", 500));
  World& world = game.client().world();
  const auto& point = dynamic_cast<const HardStagePoint&>(*world.get<Stages>().getPointById("H01P01"));
  // With an own combat of 3000 and a strength of 1.5, each side asks for 2000, together 4000,
  // which is too much. With 2.5 each side asks for 1200, together 2400, and the player's heroes
  // suffice.
  const auto isPracticeAdvised = [&](double strength) {
    // Both teams together have `strength` times the combat that one side recommends.
    const double own = PointSummary::of(world, point).ownCombat / strength;
    const ChangedFields asked("StageHardPoint", "H01P01", "CombatValue", Value::list({own, own}));
    const auto tips = game.client().get<StageSystem>().getFailedShowFuncList("H01P01", "");
    // The list may be empty, so this is checked before `front()` is read.
    return !tips.empty() && tips.front().name == "Stage_Tip_Lesson";
  };
  EXPECT_FALSE(isPracticeAdvised(1.5)) << "the team is strong enough for only one side";
  EXPECT_TRUE(isPracticeAdvised(2.5));
}

TEST(HardStages, LeadFromADefeatToWhatHelps) {
  // One hero per team leaves free places, so that adding heroes is among the tips after the
  // defeat.
  const Value two = Value::list({Value::map({{"1", "H002"}}), Value::map({{"1", "H007"}})});
  const ChangedFields early("UnlockSystem", "BeStronger_System", "Condition", Value::map());
  // Gives up the running battle through the pause popup, which counts as a defeat and ends in the
  // lose view.
  const auto lose = [](TestClient& game) {
    game.client().get<StageFights>().enter("H01P01");
    game.wait("btn_pause").run(1).tap("btn_pause").wait("battlePauseView").run(1).tap("btn_leave");
    game.wait("NewStageLoseView").run(1);
  };
  TestClient game(veteran().with("player.teams.HARD.waves", two));
  lose(game);
  game.tap("Add heroes").wait(kHardStageEmbattleView.name).run(1);
  EXPECT_TRUE(game.shows("editors.sun"));
  // The first tip has led away from the lose view, so a second defeat is needed to try the other
  // button.
  lose(game);
  game.tap("btn_strong").wait("StrongView").run(1).tap("btn_back").wait("stageView");
}

}  // namespace
}  // namespace qel
