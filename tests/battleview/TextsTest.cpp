/*
 * Plays battles on a test client and checks the texts drawn over them: speech balloons, shouts,
 * damage numbers, announcements, help and the list of the fallen. A test feeds the screen either a
 * recording written as JSON, which fixes the frame of each event, or a live session that it can
 * tap, pause and skip. Tests of placement alone put a bare BattleNumbers on the stage and compare
 * rectangles in world coordinates. The client is stepped on between an action and most checks, so
 * the lengths of the waits and runs are part of what is tested. Each test builds its own client
 * and shares nothing with the others.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>
#include <utility>

#include "battleview/BattleOnScreen.h"
#include "common/Json.h"
#include "engine/Figure.h"
#include "engine/Stage.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/extensions/PrologueBattle.h"
#include "qel/battle/view/BattleNumbers.h"
#include "qel/battle/view/BattleScreenEffectLayer.h"
#include "qel/battle/view/LastBattle.h"
#include "qel/battle/view/TotalDmgWidget.h"

namespace qel {
namespace {

/// Orvel shows the name of his own unique skill, and as Levro that of Levro's.
TEST(BattleTexts, AUniqueSkillIsAnnouncedByItsName) {
  for (const auto& [skill, model, name] : {std::array{"SK_H024_A4_Awaken:main", "1#SK_H024_A4", "Fourth Smile"},
                                           std::array{"SK_H024_A4:main:HERO_H224", "1#SK_H224_A4", "Purple Curtain"}}) {
    // The skill and the model are spliced into the JSON between raw string pieces, so a value with
    // a quotation mark in it would break the record.
    BattleOnScreen show({.records = recordOf(R"({"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "model": "Model_H024", "hp": 9, "hpMax": 9, "pos": {"side": 1, "rank": 1, "lane": 1}}],
        [30, "BeginSkill", {"act": 1, "trgt": "u", "skill": ")" +
                                             std::string(skill) + R"(", "model": ")" + model + R"("}]]})")});
    // Polls for at most 300 steps of 1/30 s, which is 10 seconds, and stops in the very frame that
    // shows the name. The check after the loop therefore sees the same frame.
    for (int i = 0; i < 300 && !show.client.shows(name); ++i) show.client.run(1 / 30.0);
    EXPECT_TRUE(show.client.shows(name)) << name;
  }
}

/// The number of the combo appears near the hero who has just played, so the tap's grade must keep away.
TEST(BattleTexts, TheGradeOfATapHidesNoComboCount) {
  BattleSetup setup = battleOfHeroes();
  // With the AI on, cards could be played without the taps below, and the combo would no longer
  // depend on them.
  setup.playerA.ai.enabled = false;
  // Index 3 is the fourth fighter, whose unique skill is tapped below as panel4.unique.
  setup.playerA.waves[0].formation[3].fighter.rp = 1000;
  BattleOnScreen show({.session = session(setup), .director = [](BattleSession& session) {
                         return std::make_unique<BattleDirector>(session.simulator());
                       }});
  const BattlePlayerModel& player = *show.model().player("player1");
  show.client.wait("panel1.card1").run(1).tap("panel1.card1");
  // Waits for the moment at which a tap would be graded Perfect. The next tap has to follow
  // without running the client in between, or the moment may have passed.
  show.client.hand().waitFor(
      [&] { return gradeAt(show.model(), player, show.model().tapTime()) == ComboGrade::Perfect; }, "gold");
  show.client.tap("panel4.unique").hand().wait("Perfect", 5);
  Node& count = *show.client.client().stage().root().find("combo");
  // Checks every frame for as long as the grade is visible, since either text may move. The wait
  // for "Perfect" above comes first because without the grade on the screen the loop would end
  // before its first check.
  for (; show.client.shows("Perfect"); show.client.run(1 / 30.0))
    EXPECT_FALSE(show.client.hand().require("Perfect").worldBounds().meets(count.worldBounds()));
}

// Both lines are recorded in frame 30, so only a queue can keep them apart. The first is looked
// for 1 s after it appears and the second at 4.5 s, and each time the other one must be absent.
TEST(BattleTexts, AFightersBalloonsComeOneAfterAnother) {
  BattleOnScreen show({.records = recordOf(R"(
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [30, "Speak", {"stmts": [{"text": "I do know my line.", "dur": 2000}]}],
        [30, "Speak", {"stmts": [{"text": "I had it this morning.", "dur": 2000}]}]]})")});
  const auto says = [&](const char* line) { return show.client.shows(line); };
  show.client.wait("I do know my line.").run(1);
  EXPECT_TRUE(says("I do know my line.") && !says("I had it this morning."));
  show.client.run(3.5);
  EXPECT_TRUE(says("I had it this morning.") && !says("I do know my line."));
}

TEST(BattleTexts, ARecordSaysThatItPlaysByItself) {
  // The battle is fought to its end before any screen exists. The screen then gets a copy of the
  // records and no session, which is what makes it a replay.
  BattleSimulator battle(battleOfHeroes(), {3, 4});
  battle.run();
  BattleOnScreen show({.records = std::make_shared<BattleRecorder>(battle.records())});
  show.client.wait("panel1.card1").run(0.2);
  EXPECT_TRUE(show.client.shows("This fight plays by itself"));
}

// The two speakers stand on the same side, rank and lane, and begin only ten frames apart, so
// their balloons want the same place while the first is still being read.
TEST(BattleTexts, OfTwoBalloonsInOnePlaceTheOlderIsReadFirst) {
  BattleOnScreen show({.records = recordOf(R"(
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [30, "Speak", {"stmts": [{"text": "I have no drum, Miss Cadra. Only luggage.", "dur": 2000}]}]]},
    {"id": "v", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "v", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [40, "Speak", {"stmts": [{"text": "Sorry! Was that a hat?", "dur": 2000}]}]]})")});
  show.client.wait("I have no drum").run(1);
  EXPECT_FALSE(show.client.shows("Was that a hat?"));
  // Two seconds after it appeared the older text must still stand, although its record gives it a
  // dur of 2000. It has to be gone at 6 s, and the younger one is visible at 7 s.
  show.client.run(1);
  EXPECT_TRUE(show.client.shows("I have no drum")) << "whatever the record gives it, it takes longer to read";
  show.client.run(4);
  EXPECT_FALSE(show.client.shows("I have no drum"));
  show.client.run(1);
  EXPECT_TRUE(show.client.shows("Was that a hat?")) << "nothing of its time is lost";
}

// The question is recorded in frames 30, 40 and 60, with another line in frame 50. The repeats
// thus come both directly after the question and after a different text, and neither may bring it
// back once "She looked!" has had 5 seconds.
TEST(BattleTexts, AFighterAsksOnceHoweverManyHitsMakeItAsk) {
  BattleOnScreen show({.records = recordOf(R"(
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [30, "Speak", {"stmts": [{"text": "Avela, are you watching?"}]}],
        [40, "Speak", {"stmts": [{"text": "Avela, are you watching?"}]}],
        [50, "Speak", {"stmts": [{"text": "She looked!"}]}],
        [60, "Speak", {"stmts": [{"text": "Avela, are you watching?"}]}]]})")});
  show.client.wait("are you watching?").wait("She looked!").run(5);
  EXPECT_FALSE(show.client.shows("are you watching?"));
}

/// A text that comes before the first card stays longer, because the player may still look around.
TEST(BattleTexts, BalloonsBeforeTheFirstCardStayUntilItIsPlayed) {
  // The Combo in frame 228 is the first card. At 30 frames a second that is 7.6 s, while both
  // texts start in frame 9, at 0.3 s. The checks fall at about 3.3 s, 7.3 s and 9.1 s, so the
  // second comes just before the card and the last one after it.
  BattleOnScreen show({.records = recordOf(R"(
    {"id": "q", "type": "BattlePlayer", "events": [
        [0, "NewPlayer", {"id": "q", "side": -1}], [1, "WaveComing"], [228, "Combo", {"actor": "u", "count": 1}]]},
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "q", "pos": {"side": -1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [9, "Speak", {"stmts": [{"text": "Queue here.", "dur": 900}]}], [9, "PlayVFX", {"richText": "Mind the paint!"}]]})")});
  show.client.wait("Queue here.").run(3);
  EXPECT_TRUE(show.client.shows("Mind the paint!"));
  show.client.run(4);
  EXPECT_TRUE(show.client.shows("Queue here."));
  EXPECT_FALSE(show.client.shows("Mind the paint!")) << "a shout has been read by then, and faces stand behind it";
  show.client.run(1.8);
  EXPECT_FALSE(show.client.shows("Queue here."));
}

/// Heroes with a certain soul shout in every battle, so they need several texts.
TEST(BattleTexts, AShoutComesInSeveralWordings) {
  // The same key is shouted three times, 95 frames apart, so that one shout can end before the
  // next begins.
  BattleOnScreen show({.records = recordOf(R"({"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [30, "PlayVFX", {"richText": "BattleCry_SoulSkill_H019_4"}],
        [125, "PlayVFX", {"richText": "BattleCry_SoulSkill_H019_4"}],
        [220, "PlayVFX", {"richText": "BattleCry_SoulSkill_H019_4"}]]})")});
  std::set<std::string> heard;
  // Each sample is taken five frames after a shout starts.
  for (const int frame : {35, 130, 225}) {
    show.playTo(frame);
    // The first wording has the bare key and the others a number behind it. Whichever of them is
    // on the screen goes into the set.
    for (const char* number : {"", "_2", "_3", "_4", "_5"})
      if (const std::string words = testStrings().get(std::string("BattleCry_SoulSkill_H019_4") + number);
          show.client.shows(words))
        heard.insert(words);
  }
  // A set keeps equal texts once, so three shouts with the same wording would leave a size of 1
  // and fail.
  EXPECT_GT(heard.size(), 1u);
}

TEST(BattleTexts, AShoutEndsWhenTheWinnerIsAnnounced) {
  // This recording is written out in full because it needs its own $MAIN timeline: the fight
  // finishes in frame 100, five frames after the shout begins, so the shout is still fresh when
  // the result comes.
  auto records = std::make_shared<BattleRecorder>();
  ASSERT_TRUE(records->restoreRecords(parseJson(R"({"frames": 130, "timelines": [
    {"id": "$MAIN", "events": [[0, "Start"], [1, "GoFighting"], [100, "Finish", {"result": 1}]]},
    {"id": "p", "type": "BattlePlayer", "events": [[0, "NewPlayer", {"id": "p", "side": 1}]]},
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [95, "PlayVFX", {"richText": "Mind the paint!"}]]}]})")
                                          .value));
  BattleOnScreen show({.records = records});
  show.client.wait("Mind the paint!").wait("Applause!").run(0.3);
  EXPECT_FALSE(show.client.shows("Mind the paint!"));
}

TEST(BattleTexts, ABalloonAtTheEdgeStaysOnTheScreen) {
  BattleOnScreen show({.records = recordOf(R"(
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": -1, "rank": 3, "lane": 2}, "hp": 9, "hpMax": 9}],
        [30, "Speak", {"stmts": [{"text": "I have no drum, Miss Cadra. Only luggage.", "dur": 2000}]}]]})")});
  show.client.wait("I have no drum").run(0.5);
  // Only the horizontal edges are compared: the text must begin right of 0 and end before the
  // width of the stage.
  const Rect words = show.client.hand().require("I have no drum").worldBounds();
  EXPECT_GT(words.x, 0);
  EXPECT_LT(words.right(), show.client.client().stage().size().width);
}

/// Speech balloons cover neither a fighter's face nor the health above it.
TEST(BattleTexts, BalloonsHideNoFaces) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.ai.enabled = false;
  // The function needs its namespace here, because the new variable of the same name already hides
  // it in its own initializer.
  const auto session = qel::session(setup);
  BattleOnScreen show({.session = session});
  show.client.wait("panel1.card1").run(1);
  BattleContext& battle = session->simulator().battle();
  for (const std::string speaker : {"a1", "a2", "a3", "b1", "b2", "b3"}) {
    const std::string says = "The queue starts behind " + speaker;
    // Writes the speech straight into the running battle's records, so each of the six fighters
    // speaks when the test wants it and not when the fight gives a reason.
    battle.record(*battle.findUnit(speaker), record::Speak{.stmts = {{.text = says}}});
    show.client.wait(says).run(0.3);
    const Rect words = show.client.hand().require(says).worldBounds();
    for (const BattleRoleModel& role : show.model().roles()) {
      // The cast to a reference throws if another view lies on top, so the test can't go on with
      // the wrong screen.
      auto& screen = dynamic_cast<BattleMainMediator&>(*show.client.client().scene().topView());
      auto& figure = *static_cast<Figure*>(screen.find(role.id, ""));
      const Vec2 head = figure.toWorld(figure.joint("head"));
      // Two points stand for each fighter: the head itself, and a point 60 further along y for the
      // health. The speaker's own head is among those checked.
      EXPECT_FALSE(words.contains(head) || words.contains(head + Vec2{0, 60})) << speaker << " hides " << role.id;
    }
    // Gives the balloon time to go, so that the next speaker's balloon is judged without it.
    show.client.run(5);
  }
}

/// A balloon that jumped to the speaker's other side and back couldn't be read.
TEST(BattleTexts, AFighterThatRunsPastMovesNoBalloon) {
  // Three fighters stand close together on side 1, and v starts in frame 60 from the other side
  // towards rank 0, lane 3, which takes it past the speaker.
  BattleOnScreen show({.records = recordOf(R"(
    {"id": "q", "type": "BattlePlayer", "events": [[0, "NewPlayer", {"id": "q", "side": -1}]]},
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [30, "Speak", {"stmts": [{"text": "I have no drum, Miss Cadra. Only luggage.", "dur": 2000}]}]]},
    {"id": "w", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "w", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 1}, "hp": 9, "hpMax": 9}]]},
    {"id": "x", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "x", "owner": "p", "pos": {"side": 1, "rank": 2, "lane": 2}, "hp": 9, "hpMax": 9}]]},
    {"id": "v", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "v", "owner": "q", "pos": {"side": -1, "rank": 1, "lane": 1}, "hp": 9, "hpMax": 9}],
        [60, "Perform", {"act": 1, "anim": {"name": "run", "dur": 400, "loop": -1,
                                            "move": {"dst": {"side": 1, "rank": 0, "lane": 3}, "dur": 400}}}]]})")});
  const auto place = [&] { return show.client.hand().require("I have no drum").worldBounds().x; };
  // Frame 59 is the last one before the run, so this position is the undisturbed one.
  show.playTo(59);
  const float before = place();
  for (int frame = 60; frame < 90; ++frame) {
    show.playTo(frame);
    // Compared with the position before the run and not with the previous frame, so a slow drift
    // can't add up unnoticed. Shifts of up to 30 are allowed.
    EXPECT_NEAR(place(), before, 30) << frame;
  }
}

/// Whole teams shout as they run in.
TEST(BattleTexts, ShoutsHideNeitherFacesNorEachOther) {
  const std::string who = "ABCDEFGHIJKL";
  std::string fighters =
      R"({"id": "q", "type": "BattlePlayer", "events": [[0, "NewPlayer", {"id": "q", "side": -1}]]})";
  for (int i = 0; i < 12; ++i) {
    // The first six letters belong to p on side 1, the other six to q on side -1.
    const std::string team = i < 6 ? R"("owner": "p", "pos": {"side": 1)" : R"("owner": "q", "pos": {"side": -1)";
    // Each team fills two ranks of three lanes. For i = 4 that gives rank 4 / 3 % 2 + 1 = 2 and
    // lane 4 % 3 + 1 = 2; for i = 9 it gives rank 2 and lane 1.
    const std::string rank = std::to_string(i / 3 % 2 + 1), lane = std::to_string(i % 3 + 1);
    // All twelve appear and shout in the same frame, which is the most crowded case. The letter at
    // the end of each shout lets the loop below find it by "box A", "box B" and so on.
    fighters += R"(, {"id": ")" + who.substr(i, 1) + R"(", "type": "BattleFighter", "events": [
        [30, "SpawnUnit", {"id": ")" +
                who[i] + R"(", "hp": 9, "hpMax": 9, "anim": {"dur": 700}, )" + team + R"(, "rank": )" + rank +
                R"(, "lane": )" + lane + R"(}}],
        [30, "PlayVFX", {"fontSize": 22, "point": {"x": 0.5, "y": 1}, "richText": "Drinks for box )" +
                who[i] + R"("}]]})";
  }
  BattleOnScreen show({.records = recordOf(fighters)});
  show.playTo(60);
  std::vector<Rect> shouts;
  for (const char i : who) {
    const Rect words = show.client.hand().require(std::string("box ") + i).worldBounds();
    // A small overlap is tolerated, less than a tenth of the newer text's area: 200 by 30 makes
    // 6000, so the common part must stay under 600. The text is added to the list only afterwards,
    // so it is never compared with itself.
    for (const Rect& other : shouts) EXPECT_LT(words.overlap(other).squarePixels(), words.squarePixels() / 10) << i;
    shouts.push_back(words);
  }
  auto& screen = dynamic_cast<BattleMainMediator&>(*show.client.client().scene().topView());
  for (const BattleRoleModel& role : show.model().roles()) {
    auto& figure = *static_cast<Figure*>(screen.find(role.id, ""));
    const Vec2 head = figure.toWorld(figure.joint("head"));
    for (const Rect& words : shouts) EXPECT_FALSE(words.contains(head)) << role.id;
  }
}

/// Beside the other team a shout seems to be theirs, even where the nearest room is.
TEST(BattleTexts, AShoutStaysWithItsTeam) {
  TestClient client;
  auto& numbers = client.client().stage().root().make<BattleNumbers>();
  // The blocked area reaches from x = 300 to 560, and the shout is wanted at 500. The way out to
  // the right is 60 and the way to the left 200, so a search for the nearest room would choose the
  // wrong side.
  numbers.keepOff({300, 0, 260, BattleNumbers::kCeiling});
  numbers.showShout({500, 190}, "Everybody shines!", 20);
  client.run(0.1);
  EXPECT_LT(numbers.children().front()->worldBounds().center().x, client.client().stage().size().width / 2);
}

/// A number over a speech balloon would hide its text.
TEST(BattleTexts, NumbersKeepOffBalloons) {
  TestClient client;
  auto& numbers = client.client().stage().root().make<BattleNumbers>();
  const Rect said{500, 200, 180, 60};
  numbers.keepOff(said);
  // The place lies just above the rectangle, within its width. HiddenNumbersRememberNoTakenPlaces
  // makes the same call with nothing blocked, and there the number does meet the rectangle. No
  // frame is run before the check, so the place must be right from the start.
  numbers.showHurt("a1", {590, 190}, 1234, 1, 1);
  EXPECT_FALSE(numbers.children().front()->worldBounds().meets(said));
}

/// 14 and 21 side by side must not look like 1421.
TEST(BattleTexts, NumbersSideBySideKeepADistance) {
  TestClient client;
  auto& numbers = client.client().stage().root().make<BattleNumbers>();
  // The wanted places are only 22 and 20 apart, and the last number is wanted left of the first,
  // so room has to be found on both sides.
  for (const auto& [fighter, x, hurt] : {std::tuple{"b1", 590.f, 14}, {"b2", 612.f, 21}, {"b3", 570.f, 8}})
    numbers.showHurt(fighter, {x, 190}, hurt, 0, 1);
  client.run(0.2);
  const auto& shown = numbers.children();
  for (std::size_t i = 0; i < shown.size(); ++i)
    for (std::size_t other = 0; other < i; ++other) {
      const Rect one = shown[i]->worldBounds();
      // One of the two rectangles grows by 10 on the left and right and loses 8 at the top and
      // bottom. A number of 100 by 40 is tested as 120 by 24: neighbours in a row need a gap,
      // while numbers above each other may touch a little.
      EXPECT_FALSE((Rect{one.x - 10, one.y + 8, one.width + 20, one.height - 16}.meets(shown[other]->worldBounds())));
    }
}

TEST(BattleTexts, NumbersKeepOffTheTotalDamage) {
  BattleOnScreen show({.session = byHand(battleOfHeroes(), "TANK")});
  show.client.wait("panel1.card1").run(3);
  Node& root = show.client.client().stage().root();
  auto& total = dynamic_cast<BattleScreenEffectLayer&>(*root.find("effects")).total();
  total.begin();
  // Seven digits make the sum wide, and its bounds are read half a second later.
  total.addDamageCount(1'234'567);
  show.client.run(0.5);
  const Rect sum = total.children().front()->worldBounds();
  auto& numbers = dynamic_cast<BattleNumbers&>(*root.find("ground.numbers"));
  // The bounds are in world coordinates but showHurt takes a place in the layer's own, hence
  // fromWorld. The number is aimed 36 off the middle of the sum, and as the newest it is the last
  // child.
  numbers.showHurt("b1", numbers.fromWorld(sum.center()) - Vec2{0, 36}, 1234, 1, 1);
  EXPECT_FALSE(numbers.children().back()->worldBounds().meets(sum));
}

TEST(BattleTexts, ShoutsKeepOffTheCardsOfHeroes) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.pop_back();
  BattleOnScreen show({.session = byHand(setup, "TANK")});
  show.client.wait("hero1").run(1);
  Node& root = show.client.client().stage().root();
  const Rect card = root.find("hero1")->worldBounds();
  auto& numbers = dynamic_cast<BattleNumbers&>(*root.find("ground.numbers"));
  // Sends a shout to a place and tells whether it has kept clear of the card. The card's bounds
  // are read again after the second has passed, because the card may have been carried elsewhere
  // by then.
  const auto isDodged = [&](Vec2 place) {
    numbers.showShout(numbers.fromWorld(place), "Tickets ready!", 20);
    show.client.run(1);
    return !numbers.children().back()->worldBounds().meets(root.find("hero1")->worldBounds());
  };
  EXPECT_TRUE(isDodged(card.center()));
  const Vec2 there = card.center() + Vec2{300, 60};
  Stage& stage = show.client.client().stage();
  // The touch begins and moves but never ends, so the hero is still being carried when the second
  // shout comes.
  stage.touch({.phase = Touch::Phase::Began, .at = card.center()});
  stage.touch({.phase = Touch::Phase::Moved, .at = there});
  EXPECT_FALSE(isDodged(there)) << "whoever is carried pushes nothing about";
}

/// The conditions for the stars are shown in the first seconds, when heroes also shout.
TEST(BattleTexts, ShoutsKeepOffTheConditions) {
  BattleOnScreen show(
      {.session = byHand(battleOfHeroes(), "TANK"),
       .options = {.conditions = {"Lose no more than one hero", "Win within 60 seconds", "Call nobody"}}});
  show.client.wait("panel1.card1").run(1);
  Node& root = show.client.client().stage().root();
  const Rect conditions = root.find("conditions")->worldBounds();
  auto& numbers = dynamic_cast<BattleNumbers&>(*root.find("ground.numbers"));
  // Aimed at the middle of the conditions' width and at their y edge, where an unmoved shout would
  // lie across them.
  numbers.showShout(numbers.fromWorld({conditions.center().x, conditions.y}), "Tickets ready!", 20);
  show.client.run(1);
  EXPECT_FALSE(numbers.children().back()->worldBounds().meets(conditions));
}

/// The names are listed as in a sentence.
TEST(BattleTexts, FallenHeroesAreListedByWhoHasDefeatedThem) {
  TestClient client;
  // A reference into the client's own LastBattle, so assigning to it changes what whoHasFallen
  // reads.
  auto& folded = client.client().get<LastBattle>().fallen;
  const std::pair<std::vector<std::string>, const char*> lists[] = {
      {{"Ann"}, "Folded by Rux: your Ann."},
      {{"Ann", "Bob"}, "Folded by Rux: your Ann and Bob."},
      {{"Ann", "Bob", "Cy"}, "Folded by Rux: your Ann, Bob and Cy."}};
  for (const auto& [names, words] : lists) {
    // Each entry maps the victor to the names of those he has defeated.
    folded = {{"Rux", names}};
    EXPECT_EQ(whoHasFallen(client.client()), words);
  }
  BattleSetup lost = battleOf(1, 0.1);
  // The names are keys of texts. The sentence expected below has them translated: Panko is the
  // victor from playerB, and Brenic the fallen hero from playerA.
  lost.playerA.waves[0].formation[0].fighter.name = "H002_Name";
  lost.playerB.waves[0].formation[0].fighter.name = "H014_Name";
  // The same client fights twice. If the list were carried over, the first round would still name
  // Rux's victims from above, and the second would count Brenic's first defeat again.
  for (int fight = 0; fight < 2; ++fight) {
    bool over = false;
    playBattle(client.client(), {.session = session(lost), .seen = [&](const BattleEnd&) { over = true; }});
    // The callback writes to a variable of this round, so the round has to wait here until the
    // fight reports its end.
    client.hand().waitFor([&] { return over; }, "the end", 60);
    EXPECT_EQ(whoHasFallen(client.client()), "Folded by Panko: your Brenic.") << "and nobody of an earlier fight";
  }
}

TEST(BattleTexts, ShoutsAndTheTimingBarKeepOffAnnouncements) {
  BattleOnScreen show({.session = byHand(battleOfHeroes(), "TANK")});
  show.client.wait("panel1.card1").run(3);
  Node& root = show.client.client().stage().root();
  dynamic_cast<BattleScreenEffectLayer&>(*root.find("effects")).announce("More of them are coming");
  // The shout is aimed at the middle of the ribbon, the worst place for it. The ribbon is measured
  // again a second later, since it may have changed by then.
  const Vec2 there = root.find("effects.ribbon")->worldBounds().center();
  auto& numbers = dynamic_cast<BattleNumbers&>(*root.find("ground.numbers"));
  numbers.showShout(numbers.fromWorld(there), "Tickets ready!", 20);
  show.client.run(1);
  const Rect ribbon = root.find("effects.ribbon")->worldBounds();
  EXPECT_FALSE(numbers.children().back()->worldBounds().meets(ribbon));
  EXPECT_FALSE(root.find("combo_bar")->worldBounds().meets(ribbon));
}

TEST(BattleTexts, TheIntervalTellsWhatATapOnAnEnemyDoes) {
  BattleOnScreen show({.session = byHand(battleOfHeroes(), "TANK")});
  show.client.wait("panel1.card1").run(3).tap("btn_pause");
  EXPECT_TRUE(show.client.run(1).shows("a marked one to play a card"));
  // Switching btn_auto changes what a tap on an enemy does, so the second pause must show a
  // different help text from the first.
  show.client.tap("btn_continue").run(1).tap("btn_auto").tap("btn_pause");
  EXPECT_TRUE(show.client.run(1).shows("Tap whom it should strike"));

  BattleOnScreen script({.records = std::make_shared<const BattleRecorder>(prologueBattle()), .player = "player1"});
  // The prologue is paused with the Back key, and its pause shows a text of its own in place of
  // the help.
  script.client.run(3).client().stage().key(Key::Back);
  EXPECT_TRUE(script.client.run(1).shows("Everybody holds their pose."));
  EXPECT_FALSE(script.client.shows("main.help")) << "there the player touches only what the script asks for";
}

TEST(BattleTexts, AnnouncementsEndWithAPauseAndWithSkipping) {
  // A lost battle, because applause would end all announcements.
  BattleOnScreen show({.session = session(5), .options = {.skipButton = {}}});
  show.client.run(3);
  auto& screen = dynamic_cast<BattleScreenEffectLayer&>(*show.client.client().stage().root().find("effects"));
  screen.announce("Drums!");
  // Waits behind "Drums!", so it is still unseen when the pause comes. The pause must drop it as
  // well as the one on the screen.
  screen.announce("Trumpets!");
  auto& fight = dynamic_cast<BattleMainMediator&>(*show.client.client().scene().topView());
  fight.pause();
  EXPECT_FALSE(show.client.run(2).shows("Trumpets!"));
  fight.resume();
  // It must show within half a second, which also proves that nothing from before the pause is
  // still queued ahead of it.
  screen.announce("Bells!");
  ASSERT_TRUE(show.client.run(0.5).shows("Bells!"));
  EXPECT_FALSE(show.client.tap("btn_skip").shows("Bells!"));
}

/// The rival completes one recipe after another, and the next wave is announced in between.
TEST(BattleTexts, AnnouncementsStayLongEnoughAtDoubleSpeed) {
  BattleOnScreen show(
      {.session = session(battleInWaves()),
       .options = {.title = "Tonight: Ostrin", .conditions = {"Call nobody"}, .speed = 2, .autoPlay = true}});
  Client& client = show.client.client();
  std::set<std::string> newRecipes;
  // The listener holds references to newRecipes and the client. Both are declared earlier and so
  // outlive this connection.
  const Connection listening =
      dynamic_cast<BattleMainMediator&>(*client.scene().topView())
          .told()
          .connect([&](const Timeline& line, const RecordedEvent& event) {
            const auto* card = event.as<record::Combo>();
            // The pointer is null for events of other kinds, and a recipe of 0 means that the card
            // completed none. Only recipes of player1 are collected.
            if (card && card->recipe > 0 && line.id == "player1")
              newRecipes.insert("New recipe! " +
                                client.world().strings().get("Battle_Recipe_" + std::to_string(card->recipe)));
          });
  // A text on the screen, and for how many seconds it has been there.
  struct Sign {
    std::string words;
    double seconds = 0;
  };
  std::map<std::string, Sign> signs{
      {"effects.ribbon", {}}, {"recipe_own", {}}, {"recipe_theirs", {}}, {"combo.count", {}}};
  std::set<std::string> read;
  const Node& total = dynamic_cast<BattleScreenEffectLayer&>(*client.stage().root().find("effects")).total();
  // At most 9000 steps of 1/30 s, which is 300 seconds of the client's time. The loop ends earlier
  // when the battle does.
  for (int frame = 0; frame < 9000 && !show.end; ++frame) {
    show.client.run(1 / 30.0);
    for (auto& [name, sign] : signs) {
      // A hidden or absent sign counts as an empty text, so its disappearance is handled as a
      // change like any other.
      const std::string words = show.client.shows(name) ? show.client.text(name) : "";
      if (words != sign.words) {
        // The number of the combo may change quickly, because it grows with each card.
        if (!sign.words.empty() && (words.empty() || name != "combo.count")) EXPECT_GT(sign.seconds, 1) << sign.words;
        // The time starts again at zero with each new text, and the addition below already counts
        // the current frame. A text seen in 33 frames reaches 1.1 s and passes, one seen in 15
        // frames reaches 0.5 s and fails.
        sign = {words};
        read.insert(words);
      }
      sign.seconds += 1 / 30.0;
    }
    // The combo's number and the rival's recipe move when the conditions roll up. They must still lie beside each
    // other.
    Node& root = client.stage().root();
    // Looked up again in each frame, because these nodes may come and go during the fight. Places
    // are compared only at a scale of 1, so a sign that is still growing or shrinking is left out.
    const Node *count = root.find("combo"), *recipe = root.find("recipe_theirs");
    if (count && recipe && count->visible() && count->scale().x == 1)
      EXPECT_LT(recipe->worldBounds().overlap(count->worldBounds()).width, 40);
    if (recipe && recipe->scale().x == 1 && total.visible())
      EXPECT_FALSE(total.children().front()->worldBounds().meets(recipe->children().front()->worldBounds()));
  }
  // Including show.end makes a battle that hasn't finished within the limit fail here, even if the
  // words were seen.
  for (const char* words : {"Tonight: Ostrin", "Curtain up!", "More of them are coming"})
    EXPECT_TRUE(show.end && read.contains(words)) << words;
  EXPECT_FALSE(newRecipes.empty());
  // Only the end of a sign is compared, so other words may stand before the recipe.
  for (const std::string& words : newRecipes)
    EXPECT_TRUE(std::ranges::any_of(read, [&](const std::string& sign) { return sign.ends_with(words); })) << words;
  // The empty text is also put into the set whenever a sign disappears, so it may be one of the
  // seven entries needed.
  EXPECT_GT(read.size(), 6u);
}

/// A shout may hang where another fighter begins to speak, so it moves away.
TEST(BattleTexts, ShoutsMoveAwayFromANewBalloon) {
  TestClient client;
  auto& numbers = client.client().stage().root().make<BattleNumbers>();
  numbers.showShout({590, 190}, "Drinks for everybody!", 20);
  client.run(0.1);
  const Rect said{500, 200, 180, 60};
  // keepOff is called before a text is placed, whereas this call concerns a shout that already
  // hangs there. It gets a second to move.
  numbers.giveWay(said);
  client.run(1);
  EXPECT_FALSE(numbers.children().front()->worldBounds().meets(said));
}

/// Shouts that come with the last hit must end, too. They would lie under the applause.
TEST(BattleTexts, ShoutsEndWithTheFight) {
  TestClient client;
  auto& numbers = client.client().stage().root().make<BattleNumbers>();
  // One shout has been on the screen for a second, the other is ended before a single frame has
  // shown it. The second round also proves that the layer still accepts shouts after endShouts.
  for (const double before : {1.0, 0.0}) {
    numbers.showShout({590, 190}, "Drinks for everybody!", 20);
    client.run(before);
    numbers.endShouts();
    client.run(1);
    // The nodes must be removed and not just made invisible.
    EXPECT_TRUE(numbers.children().empty());
  }
}

/// Hidden numbers forget the places of speech balloons, which would otherwise fill the memory during a long pause.
TEST(BattleTexts, HiddenNumbersRememberNoTakenPlaces) {
  TestClient client;
  auto& numbers = client.client().stage().root().make<BattleNumbers>();
  const Rect said{500, 200, 180, 60};
  numbers.setVisible(false);
  // The order matters: the place is reported while the layer is hidden, and the layer is shown
  // again only afterwards.
  numbers.keepOff(said);
  numbers.setVisible(true);
  numbers.showHurt("a1", {590, 190}, 1234, 1, 1);
  // The number has to land on the rectangle here, which shows that the place was forgotten. With a
  // visible layer the same calls must keep it off.
  EXPECT_TRUE(numbers.children().front()->worldBounds().meets(said));
}

}  // namespace
}  // namespace qel
