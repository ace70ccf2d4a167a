#include <gtest/gtest.h>

#include "battleview/BattleOnScreen.h"
#include "common/Json.h"
#include "engine/Stage.h"
#include "legs/GameConfigs.h"
#include "protocol/develop.h"
#include "protocol/practice.h"
#include "protocol/stage.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/extensions/PracticeBattle.h"
#include "qel/battle/view/BattleInterpreter.h"
#include "qel/battle/view/BattleMainMediator.h"
#include "qel/gameplay/practice/api.h"
#include "qel/gameplay/practice/model/StagePractices.h"
#include "qel/gameplay/stage/api.h"
#include "support/NotEmpty.h"
#include "support/Tables.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

NewPlayer afterTwoMaps() { return newPlayer().with(wonUpTo("M02P08")); }

std::vector<const StagePracticePoint*> lessons(World& world) {
  std::vector<const StagePracticePoint*> all;
  for (const StagePractices::Map& map : world.get<StagePractices>().maps())
    for (const auto& point : map.points)
      if (point->isTeach()) all.push_back(point.get());
  return all;
}

/// The input that a tap on this cue would send.
BattleInput inputAt(const LessonCue& cue, const BattleModel& battle, const std::string& player) {
  const BattleRoleModel& role = *battle.role(cue.fighter);
  if (cue.control.empty()) return {.player = player, .op = "SwitchTarget", .cell = role.cell};
  const BattleRoleModel::Card* card = role.card(cue.control);
  if (!card) return {.player = player, .op = "ExertUniqueSkill", .actor = role.id};
  return {.player = player, .op = "ExertSkill", .actor = role.id, .idx = card->place, .id = card->id};
}

/// Reads from the battle's record which exercises the lesson asks for now, as the lesson's screen does.
struct LessonReader {
  explicit LessonReader(const BattleSimulator& battle) : interpreter(battle.records()) {}
  void readUpTo(int frame) {
    interpreter.goTo(frame, [this](const Timeline& line, const RecordedEvent& event, bool) {
      if (line.id == kBRGuideLine) lesson.apply(event, battle().time);
    });
  }
  const BattleModel& battle() const { return interpreter.model(); }
  bool isAskedFor(const BattleInput& input) const {
    return std::ranges::any_of(lesson.steps(), [&](const LessonModel::Step& step) {
      return step.status == LessonModel::Status::Expected && fulfils(step.exercise, input, battle());
    });
  }

  BattleInterpreter interpreter;
  LessonModel lesson;
};

/// Plays what a lesson points at, `pause` milliseconds after the cue appears.
void follow(BattleSession& session, const std::string& player, double pause) {
  BattleSimulator& battle = session.simulator();
  LessonReader reader(battle);
  // The battle time at which the cue for each step appeared, by the step's id.
  std::map<std::string, double> seen;
  const int until = battle.frame() + 30 * 300;
  while (!battle.result() && battle.frame() < until) {
    battle.step();
    reader.readUpTo(battle.frame());
    for (const LessonModel::Step& step : reader.lesson.steps()) {
      const LessonCue cue = cueFor(step.exercise, reader.battle(), player);
      if (step.status != LessonModel::Status::Expected || cue.fighter.empty()) {
        seen.erase(step.exercise.id);
        continue;
      }
      const double since = seen.emplace(step.exercise.id, reader.battle().time).first->second;
      if (reader.battle().time - since < pause) continue;
      if (battle.input(inputAt(cue, reader.battle(), player))) break;
    }
  }
}

/// The reasons for which tries of exercises have ended without success.
std::vector<std::string> failedExercises(const BattleSession& session) {
  BattleInterpreter interpreter(session.records());
  std::vector<std::string> all;
  interpreter.goTo(session.records().totalFrames(), [&](const Timeline&, const RecordedEvent& event, bool) {
    const auto* end = event.as<record::EndExercise>();
    if (end && !end->done) all.push_back(end->reason);
  });
  return all;
}

TEST(Practice, EveryLessonCanBePassed) {
  TestClient client(afterTwoMaps());
  World& world = client.client().world();
  EXPECT_FALSE(world.get<StagePractices>().getPointById("PM01P01")->isLock()) << "it is unlocked by the victory at 1-3";
  for (const StagePracticePoint* point : notEmpty(lessons(world)))
    // Chance must not decide whether a lesson works.
    for (int seed = 1; seed <= 8; ++seed) {
      SCOPED_TRACE(point->getId() + " with the seed " + std::to_string(seed));
      const auto row = point->getConfig();
      const BattleSeeds seeds{seed, 8};
      BattleSession session(practiceBattle(world, row, "me"), seeds, BattleSession::Sends::Inputs, lessonOf(row));
      follow(session, "me", 400);
      ASSERT_TRUE(session.simulator().result()) << "it never ends";
      EXPECT_EQ(failedExercises(session), std::vector<std::string>()) << "the hand points at a mistake";
      EXPECT_EQ(session.simulator().result()->reason, "LESSON_DONE");
      const auto again = verifyBattle(practiceBattle(world, row, "me"), seeds, session.resultSummary(), lessonOf(row));
      ASSERT_TRUE(again && again->result());
      EXPECT_EQ(again->result()->reason, "LESSON_DONE") << "as the server sees it";
    }
}

TEST(Practice, TheSoupOfTheLessonHealsSomebody) {
  TestClient client;
  World& world = client.client().world();
  const RowOf<"StagePracticePoint"> row(world.config().getRecordById("StagePracticePoint", "PM01P06"));
  BattleSession session(practiceBattle(world, row, "me"), {7, 8}, BattleSession::Sends::Inputs, lessonOf(row));
  follow(session, "me", 400);
  double healed = 0;
  BattleInterpreter interpreter(session.records());
  interpreter.goTo(session.records().totalFrames(), [&](const Timeline&, const RecordedEvent& event, bool) {
    if (const auto* cured = event.as<record::Cured>()) healed += cured->eft;
  });
  EXPECT_GT(healed, 0) << "somebody has to be hurt";
}

TEST(Practice, AMissedExerciseBeginsAgain) {
  TestClient client;
  World& world = client.client().world();
  Value lesson = world.config().getRecordById("StagePracticePoint", "PM01P04"), moves = Value::list();
  for (Value move : lesson["Moves"].items()) {
    if (move["gold"].boolean()) move.set("timeout", 2000);
    moves.push(move);
  }
  lesson.set("Moves", moves);
  const RowOf<"StagePracticePoint"> row(lesson);
  BattleSession session(practiceBattle(world, row, "me"), {7, 8}, BattleSession::Sends::Inputs, lessonOf(row));
  // So slow that the second card always comes too late.
  follow(session, "me", 2500);
  EXPECT_FALSE(session.simulator().result());
  const std::vector<std::string> why = failedExercises(session);
  EXPECT_NE(std::ranges::find(why, "timeout"), why.end());
}

/// Players who do everything else first, again and again, must still be able to finish each lesson.
TEST(Practice, WrongCardsNeverEndALesson) {
  TestClient client;
  World& world = client.client().world();
  for (const StagePracticePoint* point : notEmpty(lessons(world))) {
    const auto row = point->getConfig();
    BattleSession session(practiceBattle(world, row, "me"), {3, 4}, BattleSession::Sends::Inputs, lessonOf(row));
    BattleSimulator& battle = session.simulator();
    const BattlePlayer& own = battle.battle().player(kBattleSideA);
    LessonReader reader(battle);
    const auto playUnasked = [&](const BattleInput& input) { return !reader.isAskedFor(input) && battle.input(input); };
    while (!battle.result() && battle.frame() < 30 * 120) {
      battle.step();
      reader.readUpTo(battle.frame());
      BattleInput mark{.player = "me", .op = "SwitchTarget"};
      mark.cell = battle.frame() % 300 == 0 ? 5 : 3;
      if (battle.frame() % 50 == 0) playUnasked(mark);
      for (const Unit* unit : own.fighters()) {
        BattleInput input{.player = "me", .op = "ExertUniqueSkill", .actor = unit->id()};
        if (playUnasked(input)) continue;
        input.op = "ExertSkill";
        input.idx = 1;
        if (unit->card(1)) input.id = unit->card(1)->id;
        playUnasked(input);
      }
    }
    ASSERT_FALSE(battle.result()) << point->getId() << " ended with " << battle.result()->reason;
    follow(session, "me", 600);
    ASSERT_TRUE(battle.result()) << point->getId() << " got stuck";
    EXPECT_EQ(battle.result()->reason, kLessonDone) << point->getId();
  }
}

/// Plays the first lesson from the list of lessons to its end: taps what it points at, with time to read in between.
void playFirstLesson(TestClient& client, const std::function<void()>& afterReading = {}) {
  client.open(kStagePracticeView, {.pointId = "PM01P01"}).run(1).tap("lesson.btn_play").wait("battlePlayer");
  auto& screen = dynamic_cast<BattleMainMediator&>(*client.client().scene().topView());
  LessonModel lesson;
  const Connection listening = screen.told().connect([&](const Timeline& line, const RecordedEvent& event) {
    if (line.id == kBRGuideLine) lesson.apply(event, screen.model().time);
  });
  client.wait("StagePracticeHelpTipView").run(1).tap("main.btn_ok");
  if (afterReading) afterReading();
  for (int i = 0; i < 20 && client.viewName() == "battlePlayer" && screen.model().phase != BattleModel::Phase::Over;
       ++i) {
    client.run(5);
    // A copy, because each tap changes the steps.
    const std::vector<LessonModel::Step> steps = lesson.steps();
    for (const LessonModel::Step& step : steps) {
      const LessonCue cue = cueFor(step.exercise, screen.model(), client.client().roleId());
      Node* target = step.status == LessonModel::Status::Expected ? screen.find(cue.fighter, cue.control) : nullptr;
      if (target) client.hand().tap(target->worldBounds().center());
    }
  }
}

TEST(Practice, APassedLessonGivesItsRewardOnce) {
  TestClient client(afterTwoMaps());
  playFirstLesson(client, [&client] {
    const bool hasGoals = client.run(1).shows("conditions") || client.shows("btn_goals");
    EXPECT_FALSE(hasGoals) << "a lesson has no stars to earn";
  });
  client.wait("StagePracticeView").run(1);
  EXPECT_EQ(client.text("lesson.btn_play"), "Claim");
  const std::string role = client.client().roleId();
  const Value best =
      client.server().request(role, protocol::practice::kGetPracticeBest, Value::map({{"pointId", "PM01P01"}}))["data"];
  EXPECT_EQ(best["nickname"], client.player().at("player.nickname"));
  EXPECT_GT(best["value"].number(), 0);
  client.tap("lesson.btn_play").wait("getRewardView");
  EXPECT_TRUE(client.client().world().get<StagePractices>().hasNew()) << "the second lesson can be played";
  const PlayerData& player = client.player();
  EXPECT_EQ(player.at("player.practice.stageMaps.PM01.points.PM01P01.firstPassReward").integer(),
            static_cast<int>(SPracticeRewardState::kHasGet));
}

/// Players who think before each move, until the battle waits for them, must be able to finish every lesson.
TEST(Practice, EveryLessonWaitsForThePlayer) {
  TestClient client;
  World& world = client.client().world();
  for (const StagePracticePoint* point : notEmpty(lessons(world))) {
    const auto row = point->getConfig();
    const std::string me = client.client().roleId();
    BattleOnScreen show({.session = std::make_shared<BattleSession>(practiceBattle(world, row, me), BattleSeeds{7, 8},
                                                                    BattleSession::Sends::Inputs, lessonOf(row))});
    auto& screen = dynamic_cast<BattleMainMediator&>(*show.client.client().scene().topView());
    LessonModel lesson;
    const Connection listening = screen.told().connect([&](const Timeline& line, const RecordedEvent& event) {
      if (line.id == kBRGuideLine) lesson.apply(event, screen.model().time);
      const auto* end = event.as<record::EndExercise>();
      EXPECT_TRUE(!end || end->done) << point->getId() << " " << end->id << " " << end->reason;
    });
    const auto touch = [&](const LessonModel::Step& step) {
      const LessonCue cue = cueFor(step.exercise, screen.model(), me);
      Node* target = cue.fighter.empty() ? nullptr : screen.find(cue.fighter, cue.control);
      // Perfect timing is pointed at a moment early, because a finger needs time to get there.
      if (target && step.exercise.perfect) show.client.run(0.25);
      if (target) show.client.hand().tap(target->worldBounds().center());
      return target != nullptr;
    };
    double waited = 0;
    for (int i = 0; i < 3000 && !show.end; ++i) {
      show.client.run(1 / 30.0);
      waited += 1 / 30.0;
      const std::vector<LessonModel::Step> steps = lesson.steps();
      const bool hasTurn = !steps.empty() && show.client.shows("Your turn") && !screen.model().comboPlayer();
      EXPECT_TRUE(!hasTurn || std::ranges::any_of(steps,
                                                  [&](const LessonModel::Step& step) {
                                                    return step.status == LessonModel::Status::Expected &&
                                                           !cueFor(step.exercise, screen.model(), me).fighter.empty();
                                                  }))
          << point->getId() << ": there is nothing to touch yet";
      const auto due = std::ranges::find_if(steps, [&](const LessonModel::Step& step) {
        const record::Exercise& asked = step.exercise;
        const bool isTimed = asked.timeout > 0 || asked.type == "BreakCombo";
        return step.status == LessonModel::Status::Expected && (isTimed || waited > 8);
      });
      if (due != steps.end() && touch(*due)) waited = 0;
    }
    EXPECT_TRUE(show.end && show.end->reason == kLessonDone) << point->getId();
  }
}

/// A player in a lesson of the first map, who has read its explanations.
struct InLesson : TestClient {
  explicit InLesson(int lesson) : TestClient(afterLessons(lesson - 1)) {
    open(kStagePracticeView, {.pointId = idOf(lesson)}).run(1).tap("Rehearse").wait("Understood").run(1);
    tap("Understood").run(4);
  }

 private:
  static std::string idOf(int lesson) { return "PM01P0" + std::to_string(lesson); }
  static NewPlayer afterLessons(int lessons) {
    NewPlayer player = afterTwoMaps();
    for (int i = 1; i <= lessons; ++i) player.with(protocol::practice::pointPath("PM01", idOf(i)) + ".passed", true);
    return player;
  }
};

/// Two heroes have full rage, and one of them is still playing his card when the unique skill is due.
TEST(Practice, AnyReadyUniqueSkillCounts) {
  for (const char* uniqueSkill : {"panel1.unique", "panel2.unique"}) {
    InLesson client(2);
    for (const char* card : {"panel1.card1", "panel2.card1"}) client.tap(card).run(0.45);
    client.hand().waitFor([&] { return std::ranges::count(client.texts(), "Ready") == 2; }, "both unique skills", 2);
    client.tap(uniqueSkill).wait("StagePracticeView");
  }
}

/// In other fights a tap so soon after the rival's first move counts for the own turn.
TEST(Practice, TheFirstTapInterrupts) {
  InLesson client(7);
  client.wait("Interrupt: 3").run(0.3).tap("panel1.unique").wait("Interrupted!");
}

/// The lesson asks for cards first. A player who taps the glowing portrait before them must still succeed.
TEST(Practice, AUniqueSkillTappedTooEarlyIsPlayedLast) {
  InLesson client(2);
  client.hand().waitFor([&] { return std::ranges::count(client.texts(), "Ready") > 0; }, "a unique skill", 10);
  client.tap("panel1.unique").run(2);
  EXPECT_FALSE(client.shows("Done")) << "the cards have to be played, too";
  for (const char* card : {"panel1.card1", "panel2.card1"}) client.tap(card).run(0.45);
  client.wait("StagePracticeView");
}

/// The target can still be marked, but there is no energy left for the card. So the turn ends, and the lesson begins
/// again.
TEST(Practice, ALessonBeginsAgainWhenNoEnergyIsLeft) {
  InLesson client(3);
  for (int round = 0; round < 4; ++round)
    for (const char* card : {"panel1.card1", "panel1.card2", "panel1.card3", "panel2.card1", "panel2.card2"})
      if (client.shows(card)) client.tap(card).run(0.6);
  EXPECT_TRUE(client.shows("Ready")) << "a unique skill could still be played";
  client.tap("ground.fighters.b3").run(12);
  EXPECT_FALSE(dynamic_cast<BattleMainMediator&>(*client.client().scene().topView()).model().comboPlayer());
  client.tap("ground.fighters.b3").run(1).tap("panel1.card1").wait("StagePracticeView");
}

/// The lesson teaches recipes, so the recipe's star and name must be shown in it.
TEST(Practice, TheLessonAboutRecipesShowsTheRecipe) {
  InLesson client(6);
  client.tap("panel1.card2").run(0.45).tap("panel1.card1");
  client.wait("New recipe! Soup");
}

/// The lesson says what it expected instead, whether or not it has to begin again.
TEST(Practice, AWrongCardShowsWhatWasExpected) {
  struct Mistake {
    int lesson;
    std::vector<const char*> taps;
    const char* words;
  };
  for (const Mistake& mistake : {
           Mistake{2, {"panel1.card1", "panel1.card2"}, "The card in the frame was due. Try it once more"},
           Mistake{
               2, {"panel1.card1", "panel2.card1", "panel1.card2"}, "The face in the frame was due. Try it once more"},
           Mistake{3, {"panel1.card1"}, "First tap the one in the frame"},
           Mistake{4, {"panel1.card1", "panel2.card1"}, "Not on gold. Try it once more"},
           Mistake{4, {"panel1.card1", "panel2.card1", "panel3.card1"}, "Wait a moment, then try it once more"},
           Mistake{5, {"panel1.card1"}, "Too early. Let your light grow first"},
           Mistake{6, {"panel1.card1"}, "The card in the frame was due. Try it once more"},
           Mistake{7, {"panel1.card1"}, "Too early. Wait for their turn"},
       }) {
    InLesson client(mistake.lesson);
    for (const char* card : mistake.taps) client.tap(card).run(0.45);
    client.wait(mistake.words);
  }
}

/// The hint about a wrong card disappears as soon as the right one is played.
TEST(Practice, TheRightCardRemovesTheHintAboutAWrongOne) {
  InLesson client(6);
  client.tap("panel1.card1").run(0.45);
  EXPECT_TRUE(client.shows("The card in the frame was due"));
  client.tap("panel2.card2").run(0.45);
  EXPECT_FALSE(client.shows("The card in the frame was due"));
}

TEST(Practice, TheNextMapWaitsWhileALessonIsLocked) {
  const std::string points = "player.practice.stageMaps.PM01.points.";
  NewPlayer player = newPlayer().with(wonUpTo("M01P03"));
  for (const char* lesson : {"PM01P01", "PM01P02"}) player.with(points + lesson + ".passed", true);
  player.with(points + "PM01P02.firstPassReward", static_cast<int>(SPracticeRewardState::kCanGet));
  TestClient client(player);
  client.open(kStagePracticeView, {.pointId = "PM01P02"}).run(1);
  const std::string map = client.text("heading.head.title");
  client.tap("lesson.btn_play").wait("getRewardView").run(2).tap("Lovely").run(1);
  EXPECT_EQ(client.text("heading.head.title"), map);
}

/// A player who has left before claiming his rewards finds all of them, although the next lesson is open.
TEST(Practice, LessonsWithARewardAreSelectedFirst) {
  NewPlayer player = afterTwoMaps();
  for (const char* lesson : {"PM01P01", "PM01P02", "PM02P01"})
    player.with(protocol::practice::pointPath(std::string(lesson, 4), lesson),
                Value::map({{"passed", true}, {"firstPassReward", static_cast<int>(SPracticeRewardState::kCanGet)}}));
  TestClient client(player);
  client.open(kStagePracticeView).run(1);
  for (const char* number : {"1", "2"}) {
    EXPECT_EQ(client.text("lesson.number"), number);
    EXPECT_TRUE(client.shows("floor.point3.light")) << "the next lesson to pass is lit meanwhile";
    client.tap("Claim").wait("getRewardView").run(2).tap("Lovely").run(1);
  }
  EXPECT_EQ(client.text("lesson.number"), "3");
  EXPECT_TRUE(client.client().world().get<StagePractices>().hasRedPoint()) << "another map has a reward, too";
}

TEST(Practice, TheBackButtonLeadsToThePreviousScreen) {
  for (const char* from : {"stageView", "homeView"}) {
    TestClient client(afterTwoMaps());
    client.open(from).run(1);
    playFirstLesson(client);
    client.wait("StagePracticeView").run(1).tap("btn_back").run(1);
    EXPECT_EQ(client.viewName(), from);
  }
}

/// A popup with news or a link may lead out of a lesson. After that the lesson can be begun again.
TEST(Practice, ALessonCanBeginAfterOneWasLeftByALink) {
  TestClient client(afterTwoMaps());
  for (int i = 0; i < 2; ++i) {
    client.open(kStagePracticeView, {.pointId = "PM01P01"}).run(1).tap("lesson.btn_play").wait("battlePlayer");
    client.wait("StagePracticeHelpTipView").run(1).tap("main.btn_ok").run(1);
    leaveBattle(client.client(), Route::to(kStageView));
    client.wait("stageView").run(1);
  }
}

/// The lesson counts, whether the connection comes back by itself or the player goes to the login screens meanwhile.
TEST(Practice, ALessonSurvivesALostConnection) {
  for (const bool waits : {true, false}) {
    TestClient client({}, {.loggedIn = false});
    client.wait("loginView").tap("That is me").tap("Raise the curtain").wait("homeView");
    client.player().set("player.stages.M01.points.M01P03.isPass", true);
    client.run(1);
    playFirstLesson(client, [&] { client.setReachable(false); });
    client.run(10);
    const std::string passed = protocol::practice::pointPath("PM01", "PM01P01") + ".passed";
    EXPECT_FALSE(client.player().at(passed).boolean());
    if (!waits) client.tap("To the entrance");
    client.setReachable(true);
    if (!waits) client.tap("Try again").tap("Raise the curtain").wait("homeView");
    client.run(10);
    EXPECT_TRUE(client.player().at(passed).boolean());
    client.open(kStagePracticeView, {.pointId = "PM01P01"}).run(1);
    EXPECT_EQ(client.text("lesson.btn_play"), "Claim");
  }
}

/// The next lesson opens with the point that it waits for, and its entrance shows that at once.
TEST(Practice, AVictoryUnlocksTheNextLesson) {
  TestClient client(newPlayer().with([](PlayerData& player) {
    // At this level the victory brings no new level, which would also open lessons.
    player.set("player.level", 20);
    wonUpTo("M01P04")(player);
    for (const char* lesson : {"PM01P01", "PM01P02"})
      player.set(protocol::practice::pointPath("PM01", lesson), Value::map({{"passed", true}}));
    for (const char* hero : {"H002", "H014"}) {
      player.set(protocol::develop::heroPath(hero, "level"), 60);
      player.set(protocol::develop::heroPath(hero, "quality"), 40);
    }
  }));
  const StagePractices& practices = client.client().world().get<StagePractices>();
  EXPECT_FALSE(practices.hasNew());
  client.open(kStageView).tap("next.btn_fight").wait("battlePlayer");
  auto& screen = dynamic_cast<BattleMainMediator&>(*client.client().scene().topView());
  for (int i = 0; i < 600 && client.viewName() == "battlePlayer"; ++i) {
    std::vector<Vec2> cards;
    for (const BattleRoleModel& role : screen.model().roles())
      for (const BattleRoleModel::Card& card : role.cards())
        if (Node* node = screen.find(role.id, card.id); node && node->shown())
          cards.push_back(node->worldBounds().center());
    if (!cards.empty()) client.hand().tap(cards[static_cast<std::size_t>(i) % cards.size()]);
    client.run(0.3);
    // The battle may wait for a unique skill that is left.
    if (i % 10 == 9 && client.shows("Done")) client.tap("Done");
  }
  client.wait("stageWinView");
  EXPECT_TRUE(practices.hasNew());
  EXPECT_EQ(practices.next()->getId(), "PM01P03");
}

/// The last point of the map is a challenge: six heroes are lent for it, and no exercises are shown. Its result shows
/// which stars the player has earned.
TEST(Practice, AChallengeShowsWhichStarsWereEarned) {
  TestClient client(afterTwoMaps());
  PlayerData& player = client.player();
  for (int i = 1; i <= 7; ++i)
    player.set(protocol::practice::pointPath("PM01", "PM01P0" + std::to_string(i)), Value::map({{"passed", true}}));
  const std::string point = protocol::practice::pointPath("PM01", "PM01P08");
  player.set(point, Value::map({{"passed", true}, {"starIds", Value::list({2})}}));
  client.open(kStagePracticeView, {.pointId = "PM01P01"}).run(1).tap("floor.point8").run(1).tap("lesson.btn_play");
  client.wait("StagePracticeHelpTipView").run(1).tap("main.btn_ok").run(1).tap("buttons.btn_auto");
  client.hand().wait("battleResultView", 200);
  client.run(1);
  client.savePictureIfWanted("challenge.png");
  EXPECT_EQ(client.text("main.stars.star.text"), "Play it to the end");
  const auto& stars = client.hand().require("main.stars").children();
  ASSERT_EQ(stars.size(), 2u);
  EXPECT_EQ(stars[0]->child("icon").opacity(), 255);
  EXPECT_LT(stars[1]->child("icon").opacity(), 255) << "too many heroes were defeated this time";
  client.client().world().get<GameConfigs>().set("forbiddenBattle", true);
  // When the server refuses another try, the player must not be left in the finished battle.
  client.tap("main.btn_again").wait("StagePracticeView");
  EXPECT_EQ(player.at(point + ".stars").integer(), 2) << "together with the star from an earlier try";
}

/// Automatic play attacks the nearest enemy, so it never wins this fight.
TEST(Practice, ALostRiddleShowsAHint) {
  TestClient client(afterTwoMaps().with("player.level", 30));
  client.player().set(protocol::practice::pointPath("PM02", "PM02P02"), Value::map({{"stars", 0}}));
  client.open(kStagePracticeView, {.pointId = "PM02P02"}).run(1).tap("lesson.btn_play").wait("battlePlayer");
  client.wait("StagePracticeHelpTipView").run(1).tap("main.btn_ok").run(1).tap("buttons.btn_auto");
  client.hand().wait("battleResultView", 200);
  client.run(1);
  client.savePictureIfWanted("riddle.png");
  EXPECT_EQ(client.text("main.hint"), client.client().world().strings().get("StagePoint_PM02P02_Teach2"));
}

TEST(Practice, SomeExplanationsAreShownOnlyOnce) {
  const ChangedFields once("StagePracticePoint", "PM01P01", "PopGuidance", 2);
  TestClient client(afterTwoMaps());
  for (const bool first : {true, false}) {
    client.open(kStagePracticeView, {.pointId = "PM01P01"}).run(1).tap("lesson.btn_play").wait("battlePlayer").run(3);
    EXPECT_EQ(client.viewName() == "StagePracticeHelpTipView", first);
    client.client().scene().popups().closeAllPopups();
  }
}

/// Without a connection the running challenge goes on, because only beginning again needs the server.
TEST(Practice, AChallengeGoesOnWithoutAConnection) {
  TestClient client(afterTwoMaps());
  for (int i = 1; i <= 7; ++i)
    client.player().set(protocol::practice::pointPath("PM01", "PM01P0" + std::to_string(i)),
                        Value::map({{"passed", true}}));
  client.open(kStagePracticeView, {.pointId = "PM01P08"}).run(1).tap("lesson.btn_play").wait("battlePlayer");
  client.wait("StagePracticeHelpTipView").run(1).tap("main.btn_ok").run(3);
  const auto time = [&] { return dynamic_cast<BattleMainMediator&>(*client.client().scene().topView()).model().time; };
  client.setReachable(false);
  client.run(0.5).tap("buttons.btn_restart");
  const double before = time();
  client.run(3);
  EXPECT_GT(time(), before + 2000);
  client.setReachable(true);
  client.run(10).tap("buttons.btn_speed").run(1).tap("buttons.btn_restart").wait("StagePracticeHelpTipView");
  EXPECT_LT(time(), 1000) << "the challenge begins again once there is a connection";
  client.run(1).tap("main.btn_ok").run(1);
  EXPECT_EQ(client.text("buttons.btn_speed"), "×2") << "as fast as before";
}

}  // namespace
}  // namespace qel
