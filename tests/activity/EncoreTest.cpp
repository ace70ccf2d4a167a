// The activity Encore, which is StageActivity, and activity tasks that follow one another.
#include <gtest/gtest.h>

#include <cmath>

#include "common/Json.h"
#include "engine/widgets/CheckBox.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/gameplay/activity/model/StageActivity.h"
#include "qel/gameplay/activity/model/TaskActivity.h"
#include "support/ActivityPlayer.h"
#include "support/CheckLayout.h"
#include "support/Tables.h"

namespace qel {
namespace {

// Plays Encore through the client's views and through direct requests, and checks its reward
// boxes, the team it picks, the score it promises and the score the server grants. Rules are
// passed as a list of 0 and 1, one entry for each rule, and the same order holds for choosing a
// team and for beginning a battle. A battle is begun with request 101 and reported with 102. The
// last test needs no view: it feeds task states to ActivityTasks and reads which task is shown.
// Tests that edit the shared test tables put them back.
TEST(Encore, ATapOnAReachedBoxTakesItsReward) {
  ActivityPlayer player("Act_Encore");
  // A score of 30 reaches the first box but not the second, so the test can see that taking one
  // reward leaves the other box alone.
  player.player().set("player.activities.activityMap.Act_Encore.score", 30);
  player.open("stageActivityView").run(2);
  checkLayout(player, "encore.png");
  const auto box = [&player](std::size_t place) { return player.activity<StageActivity>().getBoxes()[place].status; };
  ASSERT_EQ(box(0), ActivityTaskStatus::kFinishNotGet);
  player.tap("boxes.box.reward").run(1).tap("main.btn_ok").run(1);
  EXPECT_EQ(box(0), ActivityTaskStatus::kGet);
  EXPECT_EQ(box(1), ActivityTaskStatus::kUnfinish);

  // Far enough ahead for this run to end and another to begin. The client then needs some time to
  // run before its world holds the new one.
  player.clock().advance(56 * 86'400);
  player.run(12);
  const auto* next = player.client().world().get<ActivityList>().getActivityById(player.id);
  ASSERT_NE(next, nullptr) << "the next run has begun";
  // The box was taken in the old run, so kUnfinish shows that neither score nor taken rewards
  // carry over.
  EXPECT_EQ(dynamic_cast<const StageActivity&>(*next).getBoxes()[0].status, ActivityTaskStatus::kUnfinish);
}

/// Encore doesn't use the main team when that has too few heroes. It chooses the strongest heroes, as many as the rules
/// allow.
TEST(Encore, UsesTheStrongestHeroesThatItsRulesAllow) {
  ActivityPlayer player("Act_Encore");
  int level = 0;
  // Levels rise by 5 along the list, from 5 for H002 to 35 for H015, with star and quality equal.
  // The order of the list is therefore the order of strength.
  for (const char* id : {"H002", "H007", "H008", "H009", "H012", "H014", "H015"})
    player.player().set(std::string("player.develop.heroes.") + id,
                        Value::map({{"level", level += 5}, {"star", 1}, {"quality", 10}}));
  // One hero is too few under either choice of rules below, so the team has to be picked from all
  // seven.
  player.player().set("player.teams.MAIN", parseJson(R"({"waves": [{"1": "H002"}], "sub": {}})").value);
  player.run(0.2);
  const auto& encore = player.activity<StageActivity>();
  // Without rules six heroes fit, which leaves out only the weakest, H002. The second rule lowers
  // the limit to four, which leaves the last four of the list.
  const Team all = encore.teamFor(Value::list({0, 0, 0})), four = encore.teamFor(Value::list({0, 1, 0}));
  EXPECT_EQ(all.getOccupiedMemberCount(), 6);
  EXPECT_FALSE(all.isInTeam("H002"));
  EXPECT_EQ(four.getOccupiedMemberCount(), 4);
  for (const char* id : {"H009", "H012", "H014", "H015"}) EXPECT_TRUE(four.isInTeam(id)) << id;

  // A main team that fits the rules is used as it is.
  const char* own = R"({"waves": [{"1": "H002", "2": "H007", "3": "H008", "4": "H009"}], "sub": {}})";
  // Four heroes fill a team under the second rule, so weak H002 stays. Without that rule six are
  // allowed, the main team counts as too small, and the strongest six are picked again without
  // H002.
  player.player().set("player.teams.MAIN", parseJson(own).value);
  player.run(0.2);
  EXPECT_TRUE(encore.teamFor(Value::list({0, 1, 0})).isInTeam("H002"));
  EXPECT_FALSE(encore.teamFor(Value::list({0, 0, 0})).isInTeam("H002"));
}

/// The player reads the score of a victory before the fight, and how much power it takes. Choosing a point costs
/// nothing, and the chosen rules are remembered.
TEST(Encore, ShowsTheScoreOfTheChosenRulesAndRemembersThem) {
  ActivityPlayer player("Act_Encore");
  player.open("stageActivityView").run(2);
  EXPECT_EQ(player.text("offer.win"), "+10");
  const std::string usual = player.text("offer.needed");
  player.tap("Without a Showpiece: +10").run(0.2);
  EXPECT_NE(player.text("offer.needed"), usual);
  // A second tap on the same rule takes it back. Only the time rule then counts, and the victory
  // is worth 10 + 10 = 20.
  player.tap("Without a Showpiece: +10").run(1);
  player.tap("Win within 45 seconds: +10").run(0.2);
  player.tap("main.scenes." + player.activity<StageActivity>().getPoints().back()).run(1);
  EXPECT_EQ(player.text("offer.win"), "+20");
  // Still 3 after choosing rules and a point. The count drops to 2 only once the battle is started
  // below.
  EXPECT_EQ(player.activity<StageActivity>().getTimes(), 3);
  // Opening the view again shows that the choice outlives the view in which it was made.
  player.open("stageActivityView").run(1);
  EXPECT_TRUE(
      dynamic_cast<CheckBox&>(*player.client().scene().topView()->view().child("rules.list").children()[1]).on());
  player.tap("offer.btn_play").wait("battlePlayer");
  EXPECT_EQ(player.activity<StageActivity>().getTimes(), 2);
  EXPECT_EQ(player.sent(protocol::activity::kDoActivity).back()["param"]["pointId"],
            Value(player.activity<StageActivity>().getPoints().back()))
      << "the point that was chosen";
}

/// The seconds in which the fighters enter don't count for the rule about time.
TEST(Encore, ChecksItsTimeRuleByTheClockThatThePlayerSees) {
  ActivityPlayer player("Act_Encore");
  const auto heroes = player.player().at("player.develop.heroes");
  // Raises all heroes the player has before the team is arranged, so that the arranged team is
  // strong enough to win the last point.
  for (const auto& [hero, data] : heroes.members())
    for (const auto& [what, value] : {std::pair{"level", 60}, {"quality", 44}})
      player.player().set(protocol::develop::heroPath(hero, what), value);
  player.request(protocol::develop::kAutoEmbattle, Value::map({{"teamId", "MAIN"}}));
  const std::string scene = player.activity<StageActivity>().getPoints().back(), role = player.client().roleId();
  const Value& point = testConfig().getRecordById("StagePoint", scene);
  const Value settings = testConfig().getDataByNameIdAndKey("Activity", "Act_Encore", "ActivityConfig");
  // The limit of the rule is exactly the time that the battle took, and then one second less.
  for (const int less : {0, 1}) {
    // Each pass begins its own battle, with only the first rule, the one about time, chosen. The
    // answer carries the player data and both seeds that the local session needs, and the logic
    // seed later names the battle in the report.
    const Value begun = player.ask(101, Value::map({{"pointId", scene}, {"choose", Value::list({1, 0, 0})}}))["data"];
    BattleSession session(stageBattle(player.player().world(), point, begun["playerData"]),
                          {begun["logicSeed"].integer(), begun["dataSeed"].integer()}, BattleSession::Sends::Inputs);
    // Given before run(), so it holds from the start of the fight.
    session.simulator().input({.player = role, .op = "Auto", .on = true});
    session.simulator().run();
    Value strict = settings, rules = Value::list();
    for (Value rule : settings["extra"].items()) {
      // Rounded up to whole seconds: a fight of 41,200 ms gives a limit of 42, which it keeps, and
      // in the second pass 41, which it breaks.
      const double seconds = std::ceil(session.simulator().battle().fightTime() / 1000);
      if (rule["type"].view() == "time") rule.set("value", seconds - less);
      rules.push(rule);
    }
    strict.set("extra", rules);
    // The limit depends on how long the fight took, so it can only be set after the simulation,
    // and it must be in place before the result is reported, since that is when the rule is
    // judged.
    testConfig().setField("Activity", "Act_Encore", "ActivityConfig", strict);
    const Value told =
        player.ask(102, Value::map({{"battle", begun["logicSeed"]}, {"resultData", session.resultSummary()}}))["data"];
    // Restored before the checks, so the next pass and later tests start from the usual settings.
    testConfig().setField("Activity", "Act_Encore", "ActivityConfig", settings);
    EXPECT_EQ(told["winExtra"].at(0)["isComplete"].boolean(), less == 0);
    // A victory brings 10 and the kept time rule another 10. With the rule broken only the first
    // 10 remain.
    EXPECT_EQ(told["addScoreNum"].integer(), less == 0 ? 20 : 10) << "rules that nobody chose bring nothing";
  }
}

TEST(ActivityTasks, AreReplacedByTheNextTaskOfTheirSeries) {
  constexpr const char *kFirst = "ActTask_Week_1", *kThen = "ActTask_Week_2";
  // The two tasks are linked in both directions, for the length of this test only.
  testConfig().setField("ActivityTask", kFirst, "NextTask", kThen);
  testConfig().setField("ActivityTask", kThen, "BeforeTask", kFirst);
  TestClient player;
  ActivityTasks tasks(player.player().world());
  // Gives the first task a status, leaves the second without data, and joins the ids of the tasks
  // shown. If both were shown, the joined string would equal neither id, so each check also proves
  // that the other task is hidden.
  const auto shown = [&](ActivityTaskStatus first) {
    tasks.synchronize(
        Value::map({{kFirst, Value::map({{"taskStatus", static_cast<int>(first)}})}, {kThen, Value::map()}}));
    std::string ids;
    for (const ActivityTask* task : tasks.sorted()) ids += task->getId();
    return ids;
  };
  EXPECT_EQ(shown(ActivityTaskStatus::kUnfinish), kFirst);
  // A finished task keeps its place while its reward waits. Only kGet lets the next one appear.
  EXPECT_EQ(shown(ActivityTaskStatus::kFinishNotGet), kFirst);
  EXPECT_EQ(shown(ActivityTaskStatus::kGet), kThen);
  testConfig().setField("ActivityTask", kFirst, "NextTask", {});
  testConfig().setField("ActivityTask", kThen, "BeforeTask", {});
}

}  // namespace
}  // namespace qel
