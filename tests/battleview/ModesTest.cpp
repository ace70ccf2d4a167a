/*
 * Checks what a battle does around the fight itself: how it is left, skipped, watched again and
 * ended, and how a mode adds steps of its own. Live fights run in a BattleOnScreen, whose client
 * taps buttons and lets time pass. Recorded ones go to watchBattle as dumped records, in some
 * tests with a route that leads back afterwards. Callbacks write into local variables, or into the
 * static members of OwnBattle, which the tests read or call later. An outcome is read from
 * show.end, which stays empty as long as the battle has not been closed.
 */
#include <gtest/gtest.h>

#include "battleview/BattleOnScreen.h"
#include "common/Json.h"
#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "qel/base/ViewRegistry.h"

namespace qel {
namespace {

TEST(BattleModes, LeavingLosesTheFightIfTheModeAllowsIt) {
  std::string reported;
  bool mayLeave = false;
  int asked = 0;
  BattlePlay play{.session = byHand(battleOfHeroes(), "1")};
  play.decided = [&](BattleSession& session) { reported = session.resultSummary()["reason"].text(); };
  // The callback reads mayLeave at the moment of the tap, so the same lambda refuses the first
  // attempt and allows the second. The count proves that the mode was asked at all, since a button
  // without effect would also leave show.end empty.
  play.leaving = [&](const std::function<void(bool)>& answer) { ++asked, answer(mayLeave); };
  BattleOnScreen show(std::move(play));
  const auto leave = [&] {
    show.client.run(2).tap("btn_pause").wait("battlePauseView").run(1).tap("btn_leave").run(0.4);
  };
  leave();
  EXPECT_EQ(asked, 1);
  ASSERT_FALSE(show.end) << "the mode has kept the player here";
  // The pause view has stopped the battle before the question is put. A refusal must therefore
  // also set it going again, which only a later model time can show.
  const double before = show.model().time;
  show.client.run(1);
  EXPECT_GT(show.model().time, before) << "and the fight goes on";
  mayLeave = true;
  leave();
  ASSERT_TRUE(show.end) << "nobody waits before a frozen stage";
  EXPECT_FALSE(show.end->won);
  // The player stands on the other side, so leaving counts as a victory of side B, whatever the
  // state of the fight.
  EXPECT_EQ(show.end->winner, kBattleSideB);
  EXPECT_EQ(show.end->reason, "PLAYER_LEFT");
  EXPECT_EQ(reported, "PLAYER_LEFT");
}

TEST(BattleModes, SkippingIsPossibleAfterTheWaitingTime) {
  BattleOptions options;
  // The row allows skipping after 5 seconds. After 2 seconds the button counts down from 5 - 2 = 3
  // and a tap does nothing. That tap is followed by 0.2 and 3.2 seconds, so the second one comes
  // at about 5.4 and works. Of the speeds, S2 and S3 are TRUE, and the button reads ×2.
  const Value record = parseJson(R"({"IsSkip": {"SkipMode": 1, "SkipTime": 5}, "SpeedButton": 1, "IsEnemyBar": 1,
                                 "BattleControllerSpeed": {"S1": "FALSE", "S2": "TRUE", "S3": "TRUE", "S4": "FALSE"}})")
                           .value;
  takeBattleConfig(RowOf<"BattleConfig">(record), options);
  BattleOnScreen show({.session = session(4), .options = options});
  show.client.run(2);
  EXPECT_EQ(show.client.text("btn_speed"), "×2");
  EXPECT_EQ(show.client.text("btn_skip"), "Skip 3");
  show.client.tap("btn_skip").run(0.2);
  EXPECT_NE(show.model().phase, BattleModel::Phase::Over);
  show.client.run(3.2).tap("btn_skip");
  EXPECT_EQ(show.client.text("btn_skip"), "Skip");
  EXPECT_EQ(show.model().phase, BattleModel::Phase::Over);
}

TEST(BattleModes, ARecordedFightLeadsBackAtItsEnd) {
  const auto fought = session(7);
  // Running the simulator directly finishes the fight without a screen, so the records are
  // complete before anybody watches them.
  fought->simulator().run();
  TestClient client;
  // A text in place of the number of frames makes watchBattle return false. The same client then
  // opens a proper record, so a refusal must leave nothing behind that would hinder it.
  EXPECT_FALSE(watchBattle(client.client(), Value::map({{"frames", "many"}})));
  ASSERT_TRUE(watchBattle(client.client(), fought->records().dumpRecords(), {.back = Route{.view = "bagView"}}));
  client.wait("battlePlayer").run(1).tap("btn_skip").wait("bagView");
}

TEST(BattleModes, OwnHeroesDontCheerWhenOthersHaveWon) {
  BattleSetup setup = battleOf(6, 3);
  setup.playerA.prof = Value::map({{"name", "Bruno"}});
  const auto fought = session(setup);
  fought->simulator().run();
  TestClient client;
  ASSERT_TRUE(watchBattle(client.client(), fought->records().dumpRecords()));
  // The applause names the winner by the name from his profile. No option says that the viewer is
  // one of the players, so the node for the winners has to exist but stay without children.
  client.wait("battlePlayer").run(1).tap("btn_skip").wait("Applause for Bruno!").run(1);
  EXPECT_TRUE(client.client().stage().root().find("winners")->children().empty());
}

TEST(BattleModes, ARecordWithoutPlayersLeadsBackAtOnce) {
  // Only the main timeline is there and no NewPlayer event, so there is nobody to show. The record
  // is still accepted, and the way back is taken without a tap.
  const Value records = parseJson(R"({"frames": 60, "timelines": [{"id": "$MAIN", "events": [[0, "Start"]]}]})").value;
  TestClient client;
  ASSERT_TRUE(watchBattle(client.client(), records, {.back = Route{.view = "bagView"}}));
  client.wait("bagView");
}

TEST(BattleModes, EveryReasonForAnEndHasAText) {
  TestClient client;
  // Seven reasons, each for a lost and a won battle, make fourteen texts. A missing one would come
  // out empty, and the reason in the message tells which it was.
  for (const char* reason : {"WIPE_OUT", "PLAYER_LEFT", "TIME_OUT", "ROUNDS_LIMITED", "KEY_UNITS_DIED",
                             "DEATHS_OVER_LIMIT", "OUT_OF_ENERGY"})
    for (const bool lost : {true, false})
      EXPECT_NE(textOfEnd(client.client().world().strings(), reason, lost), "") << reason;
}

/// The view of a mode that shows both teams first and has an event of its own.
class OwnBattle : public BattleMainMediator {
 public:
  using BattleMainMediator::BattleMainMediator;
  // Begins the battle after the teams were shown.
  static inline std::function<void()> begin;
  // How many fighters have entered.
  static inline int entered = 0;
  // Ends the view after the battle.
  static inline std::function<void()> finish;

 protected:
  // Keeps the function instead of calling it, which holds the battle at time 0 until the test
  // calls begin.
  void prelude(std::function<void()> go) override { begin = std::move(go); }
  // Sees the recorded events as they are shown and counts those that bring in a fighter. The
  // comparison adds 1 or 0, and the result is false for the counted ones as well.
  bool showOwn(const Timeline&, const RecordedEvent& event) override {
    entered += event.name() == record::SpawnUnit::kName;
    return false;
  }
  // The battle's end reaches show.end only through this function, so keeping it delays the end for
  // as long as the test likes.
  void postlude(const BattleEnd&, std::function<void()> done) override { finish = std::move(done); }
};

TEST(BattleModes, AModeCanHaveStepsOfItsOwn) {
  // Static storage lets the lambda below use the view without capturing it.
  static constexpr View<BattlePlay> kOwn{"ownBattle"};
  TestOptions options;
  options.client = [](Client& client) {
    client.views().add<OwnBattle>(kOwn, "asset/ui/BattleMainView.csb", {.point = "M01P04"});
  };
  BattleOnScreen show({.session = session(4), .options = {.skipButton = {}}}, options, kOwn);
  show.client.run(3);
  // Three seconds have passed on the screen but none in the battle, as the prelude has not let go
  // yet.
  EXPECT_EQ(show.model().time, 0);
  OwnBattle::begin();
  show.client.run(3);
  EXPECT_EQ(OwnBattle::entered, 12);
  show.client.tap("btn_skip").run(5);
  EXPECT_FALSE(show.end);
  OwnBattle::finish();
  EXPECT_TRUE(show.end);
  // Static members outlive the screen whose functions they hold, so they are emptied before a
  // later test could call them.
  OwnBattle::begin = OwnBattle::finish = nullptr;
}

TEST(BattleModes, ATurnBasedBattleShowsTheTimeOfTheTurn) {
  BattleSetup setup = battleOfHeroes();
  setup.mode = "TurnBased";
  BattleOnScreen show({.session = byHand(setup, "1")});
  EXPECT_FALSE(show.client.shows("clock.time"));
  // Gives up after 200 steps of 0.1 seconds, so a turn that never begins makes the test fail after
  // 20 seconds instead of hanging.
  for (int i = 0; i < 200 && show.model().turn.empty(); ++i) show.client.run(0.1);
  show.client.run(2);
  EXPECT_EQ(show.client.text("clock.time"), "0:08");
}

TEST(BattleModes, ControlsFollowTheWindow) {
  BattleSetup setup = battleOfHeroes();
  // Three heroes are few enough for two cards each, which the last two checks count in the first
  // panel.
  setup.playerA.waves[0].formation.resize(3);
  BattleOnScreen show({.session = byHand(setup, "TANK")});
  show.client.wait("panel1.card1").run(1);
  Node& root = show.client.client().stage().root();
  const float before = root.find("hero1")->worldBounds().x;
  show.client.client().stage().resize({1386, 640}, {0, 0, 1386, 640});
  show.client.run(0.5);
  EXPECT_GT(root.find("hero1")->worldBounds().x, before) << "who waits moves along with the row";
  EXPECT_TRUE(show.client.shows("panel1.card2")) << "three heroes show two cards each";
  EXPECT_FALSE(show.client.shows("panel1.card3"));
}

/// Animations name effects for certain moments. These effects apply to the targets of the skill.
TEST(BattleModes, EventsOfAnAnimationApplyToTheSkillsTargets) {
  const auto records = std::make_shared<BattleRecorder>();
  // Builds the timeline of one fighter, who enters in frame 0. The further events are pasted in
  // behind the SpawnUnit event as they are, so they must be empty or start with a comma.
  const auto fighter = [](const char* id, int side, int lane, const std::string& more) {
    return R"({"id": ")" + std::string(id) + R"(", "type": "BattleFighter", "events": [[0, "SpawnUnit", {"id": ")" +
           id + R"(", "owner": "p", "model": "H014", "hp": 9, "hpMax": 9, "pos": {"side": )" + std::to_string(side) +
           R"(, "rank": 1, "lane": )" + std::to_string(lane) + "}}]" + more + "]}";
  };
  // Order decides who is a target of act 1. The skill of "a" turns to "b" in frame 60. The role
  // for "b" comes after that, in 61, and counts, while the one for "e" came before, in 59, and has
  // lapsed. "c" never gets a role, and "d" performs an act of its own.
  ASSERT_TRUE(records->restoreRecords(
      parseJson(
          R"({"frames": 300, "timelines": [{"id": "$MAIN", "events": [[0, "Start"], [1, "GoFighting"]]},
        {"id": "p", "type": "BattlePlayer", "events": [[0, "NewPlayer", {"id": "p", "side": 1}]]},)" +
          fighter(
              "a", 1, 1,
              R"(, [58, "BeginSkill", {"act": 1}], [60, "NewTarget", {"act": 1, "trgt": "b"}], [62, "Perform", {"act": 1, "anim": {"name": "skill3"}}])") +
          "," + fighter("b", -1, 1, R"(, [61, "AddRoles", {"act": 1, "roles": ["hurt"]}])") + "," +
          fighter("c", -1, 2, "") + "," + fighter("e", -1, 3, R"(, [59, "AddRoles", {"act": 1, "roles": ["hurt"]}])") +
          "," + fighter("d", 1, 3, R"(, [71, "Perform", {"act": 2, "anim": {"name": "skill5:H015_skill4"}}])") + "]}")
          .value));
  BattleOnScreen show({.records = records});
  // Puts three events on one moment of skill3. The hit is marked as final and comes first, so the
  // "win" of the freeze behind it must not replace "down". The third has an unknown name and must
  // do no harm. It has to be in place before playTo reaches the Perform in frame 62.
  const ChangedFields blow("SkillTimeline", "skill3", "events",
                           parseJson(R"([{"f": 3, "evts": [{"e": "hit", "d": {"act": "down", "final": 1, "v": [0, 10]}},
                                                   {"e": "freeze", "d": {"act": "win", "frame": 2}}, {"e": "unheard"}]}])")
                               .value);
  show.playTo(72);
  // The casts are made to references, so a different view on top throws std::bad_cast instead of
  // giving a wrong answer.
  const auto moves = [&](const char* id) {
    return dynamic_cast<Figure&>(
               *dynamic_cast<BattleMainMediator&>(*show.client.client().scene().topView()).find(id, ""))
        .animation();
  };
  EXPECT_EQ(moves("a"), "skill3");
  EXPECT_EQ(moves("b"), "down") << "and after its last blow the skill has no hold on it";
  EXPECT_EQ(moves("c"), "stand") << "nobody meant this one";
  EXPECT_EQ(moves("e"), "stand") << "the skill has gone to somebody else";
  EXPECT_EQ(moves("d"), "unique") << "an awakened showpiece has a name of its own";
}

}  // namespace
}  // namespace qel
