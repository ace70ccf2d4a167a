#include <gtest/gtest.h>

#include <map>
#include <set>
#include <utility>

#include "battleview/Show.h"
#include "common/Json.h"
#include "common/Log.h"
#include "engine/Figure.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/SkillCardWidget.h"
#include "qel/base/Events.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/view/BattleNumbers.h"
#include "qel/battle/view/BattleScreenEffectLayer.h"
#include "qel/battle/view/LastBattle.h"
#include "qel/battle/view/TotalDmgWidget.h"
#include "support/Look.h"

namespace qel {
namespace {

TEST(BattleScene, SlowFramesAndSkippingChangeNothing) {
  Show even({.session = session(4)}), uneven({.session = session(4), .options = {.speed = 3}});
  even.finish();
  uneven.finish(0.21f);
  EXPECT_EQ(uneven.standing(), even.standing());
  EXPECT_EQ(uneven.end->winner, even.end->winner);
  EXPECT_NE(even.standing(), "");

  Show skipped({.session = session(4), .options = {.skipButton = {}}});
  skipped.client.run(3).tap("btn_skip");
  EXPECT_EQ(skipped.standing(), even.standing());
  skipped.finish();
  EXPECT_EQ(skipped.end->winner, even.end->winner);
}

TEST(BattleScene, WaitsForAPlayerWhoLooksElsewhere) {
  Show byThumb({.session = byHand(battleOfHeroes(), "1")});
  byThumb.client.run(1);
  byThumb.client.client().world().dispatch(EVT_RESIGN_ACTIVE);
  byThumb.client.run(1);
  byThumb.client.client().world().dispatch(EVT_RESIGN_ACTIVE);
  byThumb.client.wait("battlePauseView").run(1).tap("Go on").run(1);
  EXPECT_EQ(byThumb.client.viewName(), "battlePlayer");

  Show alone({.session = byHand(battleOfHeroes(), "1"), .options = {.autoPlay = true}});
  alone.client.run(1);
  alone.client.client().world().dispatch(EVT_RESIGN_ACTIVE);
  EXPECT_EQ(alone.client.run(1).viewName(), "battlePlayer") << "the computer plays on";
}

/// Cards that have just been dealt wait until they were seen, and kept the key from the fight.
TEST(BattleScene, PausesWithEscapeAtAnyMoment) {
  for (double moment = 1; moment < 5; moment += 0.3) {
    Show show({.session = byHand(battleOfHeroes(), "1")});
    show.client.run(moment).client().stage().key(Key::Back);
    EXPECT_EQ(show.client.run(0.5).viewName(), "battlePauseView") << moment;
  }
}

TEST(BattleScene, ARecordFromAFileEndsAsItDid) {
  Show fought({.session = session(7)});
  fought.finish();
  const auto records = std::make_shared<BattleRecorder>();
  const auto whole = session(7);
  whole->simulator().run();
  ASSERT_TRUE(records->restoreRecords(parseJson(writeJson(whole->records().dumpRecords())).value));
  Show watched({.records = records});
  EXPECT_FALSE(watched.client.shows("btn_auto"));
  watched.finish();
  EXPECT_EQ(watched.standing(), fought.standing());
  EXPECT_EQ(watched.end->won, fought.end->won);
}

TEST(BattleScene, StrangeRecordsPlayOn) {
  const char* kStrange = R"({"frames": 60, "timelines": [
    {"id": "$MAIN", "type": "BattleMainLine", "events": [[0, "Start", {"fieldCapacity": 7}], [1, "Fireworks"], [2, "Fireworks"],
        [3, "GoFighting"], [60, "Finish", {"result": 1}]]},
    {"id": "p", "type": "BattlePlayer", "events": [[0, "NewPlayer", {"id": "p", "side": 1}], [1, "Trgt", {"id": "nobody"}],
        [8, "Combo", {"actor": "u", "count": 1, "recipe": 99}], [9, "HeroCards", {"cards": [{"id": "s", "star": 2000000000}]}]]},
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "model": "Model_Unheard", "pos": {"side": 1, "rank": 9, "lane": 1e300}, "hpMax": 0}],
        [5, "BeginSkill", {"act": 1, "trgt": "ghost", "skill": "SK_None", "model": "2#SK_None"}],
        [6, "Perform", {"act": 1, "anim": {"name": "moonwalk", "seq": [{"name": "?", "move": {"dst": {"side": 5}, "dur": -3}}]}}],
        [8, "AddBuff", {"id": "b", "disp": ["Unheard"], "dur": 5}], [9, "Hurt", {"act": 99, "raw": -5}],
        [12, "SCWRefresh", {"win": ["c"], "new": [{"id": "c", "model": "SK_None", "cost": 1e11}]}], [20, "EndSkill", {"act": 1}],
        [22, "Speak", {"stmts": [{"text": "Hello", "dur": 400}], "style": "boom"}], [30, "Emote", {"id": "tap"}],
        [35, "Transfigure", {"id": "somebody else"}], [40, "Die"]]},
    {"id": "ghost", "type": "BattleFighter", "events": [[4, "Hurt", {"val": 3}]]}]})";
  std::vector<std::string> log;
  Log::setSink([&](LogLevel level, std::string_view, std::string_view line) {
    if (level >= LogLevel::Warn) log.emplace_back(line);
  });
  const auto records = std::make_shared<BattleRecorder>();
  ASSERT_TRUE(records->restoreRecords(parseJson(kStrange).value));
  Show show({.records = records});
  show.finish();
  Log::setSink({});
  EXPECT_TRUE(show.end->won);
  EXPECT_EQ(std::ranges::count_if(log, [](const std::string& line) { return line.find("Fireworks") != line.npos; }), 1);
}

/// Ten seconds of one team, of which only the given fighters do anything.
std::shared_ptr<const BattleRecorder> recordOf(std::string_view fighters) {
  auto records = std::make_shared<BattleRecorder>();
  const std::string team = R"({"frames": 300, "timelines": [
    {"id": "$MAIN", "events": [[0, "Start"], [1, "GoFighting"]]},
    {"id": "p", "type": "BattlePlayer", "events": [[0, "NewPlayer", {"id": "p", "side": 1}]]},)";
  EXPECT_TRUE(records->restoreRecords(parseJson(team + std::string(fighters) + "]}").value));
  return records;
}

/// Orvel announces his own Showpiece, and as Levro that one's.
TEST(BattleScene, AShowpieceIsAnnouncedByItsName) {
  for (const auto& [skill, model, name] : {std::array{"SK_H024_A4_Awaken:main", "1#SK_H024_A4", "Fourth Smile"},
                                           std::array{"SK_H024_A4:main:HERO_H224", "1#SK_H224_A4", "Purple Curtain"}}) {
    Show show({.records = recordOf(R"({"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "model": "Model_H024", "hp": 9, "hpMax": 9, "pos": {"side": 1, "rank": 1, "lane": 1}}],
        [30, "BeginSkill", {"act": 1, "trgt": "u", "skill": ")" +
                                   std::string(skill) + R"(", "model": ")" + model + R"("}]]})")});
    for (int i = 0; i < 300 && !show.client.shows(name); ++i) show.client.run(1 / 30.0);
    EXPECT_TRUE(show.client.shows(name)) << name;
  }
}

TEST(BattleScene, WhoeverRunsOffEndsAWaveToo) {
  Show show({.records = recordOf(R"({"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "hp": 9, "hpMax": 9, "pos": {"side": 1, "rank": 1, "lane": 1}}]]},
      {"id": "v", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "v", "owner": "q", "hp": 9, "hpMax": 9, "pos": {"side": -1, "rank": 1, "lane": 1}}],
        [60, "Flee"]]})")});
  show.client.hand().wait("The last of them has run off.", 5);
}

/// Neither with other cards nor before the turn is over.
TEST(BattleScene, AChainThatWasPlayedIsAskedForNoMore) {
  auto records = std::make_shared<BattleRecorder>();
  ASSERT_TRUE(records->restoreRecords(parseJson(R"({"frames": 300, "timelines": [
    {"id": "$MAIN", "events": [[0, "Start"], [1, "GoFighting"]]},
    {"id": "p", "type": "BattlePlayer", "events": [[0, "NewPlayer", {"id": "p", "side": 1}],
        [30, "BeginCombo"], [30, "Combo", {"points": 1}], [35, "Combo", {"points": 3}], [40, "EndCombo"],
        [60, "BeginCombo"], [60, "Combo", {"points": 1}], [65, "Combo", {"points": 2}], [90, "EndCombo"]]}]})")
                                          .value));
  Show show({.records = records, .options = {.chain = {.costs = {1, 2}, .wanted = "Play 1 2", .done = "Well done"}}});
  show.playTo(80);
  EXPECT_TRUE(show.client.shows("Play 1 2"));
  EXPECT_FALSE(show.client.shows("Well done"));
  show.playTo(95);
  EXPECT_FALSE(show.client.shows("Play 1 2"));
  EXPECT_TRUE(show.client.shows("Well done"));
}

/// Whoever has fallen behind in a live fight sees its latest picture, and the fight goes on.
TEST(BattleScene, WhoeverComesBackIsThereAfterCatchingUp) {
  const auto records = recordOf(R"({"id": "u", "type": "BattleFighter", "events": [
      [0, "SpawnUnit", {"id": "u", "owner": "p", "hp": 9, "hpMax": 9, "pos": {"side": 1, "rank": 1, "lane": 1}}],
      [9, "Reviving"], [12, "Revived", {"hp": 5, "hpMax": 9}]]},
    {"id": "v", "type": "BattleFighter", "events": [[0, "SpawnUnit", {"id": "v", "owner": "p"}], [9, "Die"]]})");
  BattleInterpreter interpreter(*records);
  interpreter.goTo(10);
  TestClient client;
  auto& ground = client.client().stage().root().make<BattleGroundLayer>(
      "M01", GroundMapper(), std::make_shared<Tempo>(), client.client().world().config());
  ground.restore(interpreter.model());
  ASSERT_TRUE(ground.role("u"));
  EXPECT_EQ(ground.role("u")->figure().animation(), "down");
  EXPECT_FALSE(ground.role("v")) << "this one doesn't";
}

/// Burning, say, may fell somebody in the middle of a skill.
TEST(BattleScene, WhoeverFallsInTheActLiesUntilItGetsUp) {
  Show show({.records = recordOf(R"({"id": "u", "type": "BattleFighter", "events": [
      [0, "SpawnUnit", {"id": "u", "owner": "p", "hp": 9, "hpMax": 9, "pos": {"side": 1, "rank": 1, "lane": 1}}],
      [60, "BeginSkill", {"act": 1}],
      [60, "Perform", {"act": 1, "anim": {"name": "skill1", "dur": 3000, "move": {"dst": {"side": -1, "rank": 1, "lane": 1}, "dur": 300}}}],
      [90, "Hurt", {"raw": 9, "eft": 9, "val": 0, "deadly": true, "kind": "BURNING"}],
      [90, "EndSkill", {"act": 1, "reason": "abort"}], [91, "Reviving"], [150, "Revived", {"hp": 5, "hpMax": 9}]]})")});
  const auto movement = [&] {
    auto& battle = dynamic_cast<BattleMainMediator&>(*show.client.client().scene().topView());
    return dynamic_cast<Figure&>(*battle.find("u", "")).animation();
  };
  show.playTo(130);
  EXPECT_EQ(movement(), "down");
  show.playTo(152);
  EXPECT_EQ(movement(), "getup");
}

TEST(BattleScene, ABrokenOffRecordHasAnEnd) {
  const auto records = std::make_shared<BattleRecorder>();
  ASSERT_TRUE(records->restoreRecords(parseJson(R"({"frames": 2000000000, "timelines": [
    {"id": "$MAIN", "events": [[0, "Start"], [-5, "GoFighting"], [1999999999, "Ready"]]},
    {"id": "p", "type": "BattlePlayer", "events": [[0, "NewPlayer", {"id": "p", "side": 1}]]}]})")
                                          .value));
  Show show({.records = records});
  show.client.run(1).tap("btn_skip");
  show.finish();
  EXPECT_FALSE(show.end->won);
}

/// Where a fighter can be touched, from the middle of a control.
Vec2 wayTo(Show& show, const char* control, const char* fighter) {
  Node& root = show.client.client().stage().root();
  const Rect from = root.find(control)->worldBounds();
  return root.find(std::string("ground.fighters.") + fighter)->toWorld({0, 60}) - from.center();
}

TEST(BattleScene, ACardUnderOneThumbIsNotPlayedByTheOther) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.resize(3);
  Show show({.session = byHand(setup, "TANK")});
  show.client.wait("panel1.card2").run(3);
  const std::string cheapest = show.model().role("a1")->cards().front().id;
  Stage& stage = show.client.client().stage();
  const auto middleOf = [&](const char* thing) { return stage.root().find(thing)->worldBounds().center(); };
  const Vec2 read = middleOf("panel1.card1"), played = middleOf("panel1.card2");
  stage.touch({.id = 1, .phase = Touch::Phase::Began, .at = read});
  show.client.run(0.6);
  const double time = show.model().time;
  // The other one reads, too, and then it taps.
  for (const double seconds : {0.6, 0.0}) {
    stage.touch({.id = 2, .phase = Touch::Phase::Began, .at = played});
    show.client.run(seconds);
    stage.touch({.id = 2, .phase = Touch::Phase::Ended, .at = played});
    EXPECT_TRUE(show.client.run(0.3).shows("desc"));
    EXPECT_EQ(show.model().time, time) << "the first one still reads";
  }
  stage.touch({.id = 1, .phase = Touch::Phase::Ended, .at = read});
  show.client.run(4);
  EXPECT_EQ(show.model().player("player1")->combo.count, 1);
  ASSERT_TRUE(show.model().role("a1")->card(cheapest));
  EXPECT_EQ(show.model().role("a1")->card(cheapest)->status, CardStatus::Normal);
}

TEST(BattleScene, ACardThatASkillBringsBackSaysSo) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.resize(2);
  Show show({.session = byHand(setup, "TANK")});
  show.client.wait("panel1.card2").run(3);
  EXPECT_FALSE(show.client.shows("panel1.card2.encore"));
  // Panko's second helping.
  show.client.tap("panel1.card2").hand().wait("panel1.card2.encore", 5);
  EXPECT_FALSE(show.client.run(2).shows("panel1.card2.encore"));
}

TEST(BattleScene, AHeroWhoCameWhileHandsWereTiedCanBeCalledAfterwards) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.pop_back();
  BattleScreen* screen = nullptr;
  BattlePlay play{.session = byHand(setup, "TANK")};
  play.opened = [&](BattleScreen& opened) { screen = &opened, opened.setTouchEnabled(false); };
  Show show(std::move(play));
  show.client.wait("hero1").run(1);
  screen->setTouchEnabled(true);
  show.client.run(3).tap("hero1").run(2);
  EXPECT_TRUE(show.model().role("s1"));
}

/// An impatient thumb on an empty place can't have seen what comes there.
TEST(BattleScene, ABurstThatBeganBeforeTheCardsCamePlaysNone) {
  Show show({.session = byHand(battleOfHeroes(), "TANK")});
  const Vec2 card = show.client.wait("panel1.card1").hand().require("panel1").toWorld({110, 60});
  for (int tap = 0; tap < 5; ++tap) show.client.hand().tap(card), show.client.run(0.25);
  EXPECT_EQ(show.model().player("player1")->combo.count, 0);
  show.client.run(0.5).tap("panel1.card1").run(1);
  EXPECT_EQ(show.model().player("player1")->combo.count, 1);
}

/// A lesson's words lie over the cards, and the last tap on them unties the hands.
TEST(BattleScene, ABurstThatEndsALessonsWordsPlaysNothing) {
  BattleScreen* screen = nullptr;
  BattlePlay play{.session = byHand(battleOfHeroes(), "TANK")};
  play.opened = [&](BattleScreen& opened) { screen = &opened, opened.setTouchEnabled(false); };
  Show show(std::move(play));
  const Vec2 card = show.client.wait("panel1.card1").run(3).hand().require("panel1.card1").worldBounds().center();
  const auto burst = [&] {
    for (int tap = 0; tap < 4; ++tap) show.client.hand().tap(card), show.client.run(0.25);
  };
  show.client.hand().tap(card);
  screen->setTouchEnabled(true);
  show.client.run(0.25);
  burst();
  EXPECT_EQ(show.model().player("player1")->combo.count, 0);
  show.client.run(0.6);
  burst();
  show.client.run(1);
  EXPECT_EQ(show.model().player("player1")->combo.count, 1);
}

TEST(BattleScene, HandsAimPlayAndCall) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.pop_back();
  Show show({.session = byHand(setup, "TANK")});
  const auto own = [&]() -> const BattlePlayerModel& { return *show.model().player("player1"); };
  show.client.wait("panel1.card1").run(3);

  show.client.drag("hero1", wayTo(show, "hero1", "a5") + Vec2{0, -100}).run(1.5);
  ASSERT_TRUE(show.model().role("s1")) << "called onto the free cell";
  EXPECT_EQ(show.model().role("s1")->cell, 6);
  show.client.run(2);

  Stage& stage = show.client.client().stage();
  for (const char* thing : {"panel1.card1", "panel1.unique"}) {
    const Vec2 at = stage.root().find(thing)->worldBounds().center();
    stage.touch({.phase = Touch::Phase::Began, .at = at});
    show.client.run(0.6);
    ASSERT_TRUE(show.client.shows("desc")) << "a finger that rests wants to know";
    EXPECT_LT(std::abs(show.client.hand().find("desc")->worldBounds().center().x - at.x), 180)
        << "beside what it is on";
    EXPECT_GT(show.client.hand().find("desc")->worldBounds().y, at.y + 40) << "above the finger";
    stage.touch({.phase = Touch::Phase::Ended, .at = at});
    show.client.run(0.2);
    EXPECT_FALSE(show.client.shows("desc"));
  }
  EXPECT_EQ(own().combo.count, 0);

  ASSERT_NE(own().target, "b5");
  show.client.drag("panel1.card1", wayTo(show, "panel1.card1", "b5")).run(0.3);
  EXPECT_EQ(own().target, "b5");
  EXPECT_EQ(own().combo.count, 1);
  show.client.drag("panel2.unique", {5, 70});
  EXPECT_TRUE(show.client.shows("Needs full Flair")) << "a thumb may slip off the face";
  EXPECT_EQ(own().combo.count, 1);
}

TEST(BattleScene, WhoeverCantAimPastSomebodyReadsWhy) {
  const auto battle = byHand(battleOfHeroes(), "TANK");
  Show show({.session = battle});
  show.client.wait("panel1.card1").run(3);
  const std::string& target = show.model().player("player1")->target;
  const auto aim = [&show](const char* rival) {
    show.client.hand().tap(
        show.client.client().stage().root().find("ground.fighters." + std::string(rival))->toWorld({0, 60}));
    show.client.run(1);
  };
  aim("b5");
  EXPECT_EQ(target, "b5");
  EXPECT_FALSE(show.client.shows("draws all attacks"));
  BattleContext& context = battle->simulator().battle();
  context.findUnit("b5")->taunt.setBase(1);
  context.record(*context.findUnit("b5"), record::AddBuff{.id = "guard", .disp = {"Taunt"}});
  show.client.run(0.5);
  aim("b2");
  EXPECT_EQ(target, "b5");
  EXPECT_TRUE(show.client.shows("draws all attacks"));
}

/// Whoever goes on to tap once they have looked means a card, and one.
TEST(BattleScene, ABurstOnSomebodyIsOneWish) {
  Show show({.session = byHand(battleOfHeroes(), "TANK")});
  show.client.wait("panel1.card1").run(3);
  const BattlePlayerModel& own = *show.model().player("player1");
  ASSERT_NE(own.target, "b5");
  const Vec2 foe = show.client.client().stage().root().find("ground.fighters.b5")->toWorld({0, 60});
  for (const int played : {0, 1, 2}) {
    for (const double after : {0.3, 0.2, 0.3, 0.3, 0.2, 0.6}) show.client.hand().tap(foe), show.client.run(after);
    EXPECT_EQ(own.target, "b5");
    show.client.run(4);
    EXPECT_EQ(own.combo.count, played);
  }
  // Nobody hammers unheard for long.
  for (int tap = 0; tap < 8; ++tap) show.client.hand().tap(foe), show.client.run(0.3);
  EXPECT_EQ(own.combo.count, 4);
}

TEST(BattleScene, ACardWithAStarSaysWhatForWhileAFingerRestsOnIt) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.energy.base = setup.playerA.energy.capacity;
  Show show({.session = byHand(std::move(setup), "TANK")});
  show.client.run(8).tap("panel1.card1").run(0.3).tap("panel2.card1").run(0.5);
  const Node* star = show.client.hand().find("star");
  ASSERT_NE(star, nullptr);
  show.client.client().stage().touch({.phase = Touch::Phase::Began, .at = star->parent()->worldBounds().center()});
  EXPECT_TRUE(show.client.run(1).shows("Star: completes the recipe"));
}

TEST(BattleScene, ACardTellsWhatItDoesAtItsLevel) {
  std::set<std::string> told;
  for (const int level : {1, 40}) {
    BattleSetup setup = battleOfHeroes();
    for (SkillData& skill : setup.playerA.waves[0].formation[0].fighter.skills) skill.level = level;
    Show show({.session = byHand(std::move(setup), "TANK")});
    Stage& stage = show.client.wait("panel1.card1").run(3).client().stage();
    stage.touch({.phase = Touch::Phase::Began, .at = stage.root().find("panel1.card1")->worldBounds().center()});
    told.insert(show.client.run(1).text("desc"));
  }
  EXPECT_EQ(told.size(), 2u) << *told.begin();
}

/// On the cards, between them and on the portrait: the sign of it lies there.
TEST(BattleScene, AFingerLearnsWhySomebodyCantPlay) {
  const auto session = byHand(battleOfHeroes(), "TANK");
  Show show({.session = session});
  show.client.wait("panel1.card1").run(3);
  BattleContext& battle = session->simulator().battle();
  battle.record(*battle.findUnit("a1"), record::AddBuff{.id = "daze", .disp = {"Daze"}, .eft = {{"kBEDazed"}}});
  show.client.run(0.1);
  Stage& stage = show.client.client().stage();
  const Rect card = stage.root().find("panel1.card1")->worldBounds();
  const Vec2 portrait = stage.root().find("panel1.unique")->worldBounds().center();
  for (const Vec2 at : {card.center(), portrait, Vec2{card.right() + 2, card.center().y}}) {
    stage.touch({.phase = Touch::Phase::Began, .at = at});
    show.client.run(0.6);
    const double time = show.model().time;
    EXPECT_TRUE(show.client.shows("Dizzy: can't play"));
    show.client.run(1);
    EXPECT_EQ(show.model().time, time);
    stage.touch({.phase = Touch::Phase::Ended, .at = at});
    show.client.run(0.2);
    EXPECT_FALSE(show.client.shows("Dizzy: can't play"));
    EXPECT_GT(show.model().time, time);
  }
}

/// Nobody expects another turn without any light.
TEST(BattleScene, WhoeverHasTheTurnAgainReadsThatTheyAreDizzy) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.energy.base = 1000;
  const auto session = byHand(setup, "TANK");
  Show show({.session = session});
  show.client.wait("panel1.card1");
  BattleContext& battle = session->simulator().battle();
  for (const char* foe : {"b1", "b2", "b3", "b4", "b5", "b6"})
    battle.record(*battle.findUnit(foe), record::AddBuff{.id = "daze", .disp = {"Daze"}, .eft = {{"kBEDazed"}}});
  const auto opens = [&] { return hasCardToPlay(show.model(), *show.model().player("player1")); };
  show.client.hand().waitFor(opens, "light for one card", 20);
  show.client.tap("panel1.card1").hand().wait("None of them can play a card now, so it is your turn.", 30);
}

/// Whether it has light enough to begin is known only when it stands.
TEST(BattleScene, ANewWaveMayHaveTheNextTurn) {
  for (const bool begins : {true, false}) {
    BattleSetup setup = battleOfHeroes();
    setup.breakingEnabled = setup.playerA.ai.enabled = false;
    setup.playerB.waves = {wave("b", 1, 0.01), wave("c", 6)};
    setup.playerB.energy.base = begins ? setup.playerB.energy.capacity : 0;
    setup.playerB.energy.speedRate = 0;
    Show show({.session = session(setup)});
    show.client.wait("panel1.card1").run(1).tap("panel1.card1").hand().wait("More of them are coming", 8);
    EXPECT_FALSE(show.client.shows("turn")) << "nobody's, until they stand";
    EXPECT_FALSE(show.client.shows("begin")) << "nobody knows yet";
    show.client.hand().wait(begins ? "Their turn, then yours" : "Your turn", 3);
    show.client.run(0.1);
    EXPECT_EQ(show.client.shows("nobody left to hit, so they play now."), begins);
    EXPECT_EQ(show.client.shows("so it is your turn."), !begins);
    show.client.shot(begins ? "wave-begins.png" : "wave-saves.png");
  }
}

/// As when somebody runs off, or strikes a thorn.
TEST(BattleScene, AWaveThatEndsInItsOwnTurnHasHadIt) {
  Show show({.records = recordOf(R"({"id": "q", "type": "BattlePlayer", "events": [
        [0, "NewPlayer", {"id": "q", "side": -1, "waves": 2}], [1, "WaveComing"], [20, "BeginCombo"],
        [30, "EndCombo", {"count": 1}], [40, "WaveComing"]]})")});
  show.client.hand().wait("More of them are coming. Their turn is over.", 5);
}

TEST(BattleScene, TheTurnIsThePlayersUntilTheRivalTakesItAndThenItSaysWhy) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.ai.enabled = setup.breakingEnabled = false;
  setup.playerA.waves[0].formation[0].fighter.rp = 1000;
  Show show({.session = session(setup)});
  show.client.wait("panel1.card1").run(3).tap("panel1.unique").run(2);
  EXPECT_TRUE(show.client.shows("Your cards first, then "));
  show.client.tap("turn.btn_done");
  while (!show.model().comboPlayer() || show.model().comboPlayer()->id == "player1") {
    ASSERT_TRUE(show.client.shows("Your turn"));
    ASSERT_FALSE(show.model().end.result) << "the rival never began";
    show.client.run(1 / 30.0);
  }
  show.client.run(0.1);
  EXPECT_TRUE(show.client.shows("Their turn, then yours"));
  EXPECT_TRUE(show.client.shows("No card can follow a Showpiece, so they play now."));
}

/// A scene goes on when the time is up, and the battle ends with it.
TEST(BattleScene, TheLastTurnSaysThatItIs) {
  for (const bool isOwn : {true, false}) {
    BattleSetup setup = battleOfHeroes();
    setup.playerA.ai.enabled = setup.breakingEnabled = false;
    setup.playerB.energy.base = isOwn ? 0 : setup.playerB.energy.capacity;
    setup.timeLimit = 3000;
    Show show({.session = session(setup)});
    show.client.wait("panel1.card1").run(1).tap(isOwn ? "panel1.card1" : "turn.btn_done");
    show.client.hand().wait(isOwn ? "Your turn" : "Their turn, then yours", 5);
    show.client.hand().wait("0:00", 30);
    EXPECT_EQ(show.client.text("turn.round"), isOwn ? "Last turn" : "Their last turn");
    if (isOwn) show.client.wait("turn.btn_done");
    show.client.shot(isOwn ? "last-own.png" : "last-theirs.png");
    if (isOwn) show.client.tap("turn.btn_done");
    show.finish();
    EXPECT_EQ(show.end->reason, "TIME_OUT");
  }
}

/// Only people at the other end of a line don't.
TEST(BattleScene, EverybodyWaitsForWhoeverReads) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.ai.enabled = false;
  Show live({.session = session(setup),
             .director = [](BattleSession& session) { return std::make_unique<BattleDirector>(session.simulator()); }});
  EXPECT_FALSE(live.client.wait("panel1.card1").run(60).shows("turn.btn_done"));
  EXPECT_FALSE(live.model().lastCombo.empty());
  for (const bool breaking : {false, true}) {
    setup.breakingEnabled = breaking;
    Show show({.session = session(setup)});
    const auto own = [&]() -> const BattlePlayerModel& { return *show.model().player("player1"); };
    show.client.wait("panel1.card1").run(60);
    EXPECT_TRUE(show.model().lastCombo.empty());
    show.client.tap("panel1.card1").run(60);
    EXPECT_EQ(own().combo.count, 1);
    const double time = show.model().time;
    for (const char* foe : {"b5", "b4", "b5", "b4", "b5", "b4"}) {
      show.client.hand().tap(
          show.client.client().stage().root().find(std::string("ground.fighters.") + foe)->toWorld({0, 60}));
      show.client.run(0.1);
      EXPECT_EQ(own().target, foe);
    }
    EXPECT_EQ(show.model().time, time) << "marking somebody costs nothing";
    show.client.tap("panel2.card1").run(60);
    EXPECT_EQ(own().combo.count, 2);
    show.client.tap("turn.btn_done");
    show.client.hand().wait("Their turn, then yours", 5);
    if (breaking) show.client.hand().wait("Their turn waits for you", 20), show.client.tap("turn.btn_done");
    show.client.hand().wait("Your turn", 30);
    EXPECT_EQ(show.model().lastCombo, "player2");
    EXPECT_TRUE(show.client.run(0.1).shows("so it is your turn.")) << "it says why";
    EXPECT_TRUE(show.client.run(60).shows("turn.btn_done")) << "who wants to save light leaves it to them again";
    // Whoever is marked already: that plays a card.
    show.client.hand().tap(
        show.client.client().stage().root().find("ground.fighters." + own().target)->toWorld({0, 60}));
    show.client.run(0.5);
    EXPECT_FALSE(show.client.shows("so it is your turn."));
  }
}

/// Also where a lesson ties the hands until it is their turn.
TEST(BattleScene, AFingerReadsInTheirTurnToo) {
  for (const bool isTied : {false, true}) {
    BattleSetup setup = battleOfHeroes();
    setup.playerA.ai.enabled = setup.breakingEnabled = false;
    BattleScreen* screen = nullptr;
    Show show({.session = session(setup), .opened = [&](BattleScreen& opened) { screen = &opened; }});
    const BattlePlayerModel& theirs = *show.model().player("player2");
    show.client.wait("turn.btn_done").tap("turn.btn_done");
    show.client.hand().waitFor([&] { return theirs.combo.running; }, "their scene", 60);
    screen->setTouchEnabled(!isTied);
    Stage& stage = show.client.client().stage();
    for (const char* thing : {"op.panel1.card1", "op.panel1.unique", "ground.fighters.a5"}) {
      Node& node = *stage.root().find(thing);
      const Vec2 at = thing[0] == 'g' ? node.toWorld({0, 60}) : node.worldBounds().center();
      stage.touch({.phase = Touch::Phase::Began, .at = at});
      show.client.run(0.6);
      const double time = show.model().time;
      EXPECT_TRUE(show.client.run(2).shows(thing[0] == 'g' ? "health" : "desc")) << thing;
      EXPECT_EQ(show.model().time, time) << "everybody waits";
      stage.touch({.phase = Touch::Phase::Ended, .at = at});
      show.client.run(0.2);
      EXPECT_GT(show.model().time, time);
    }
    show.client.hand().tap(stage.root().find("op.panel1.card1")->worldBounds().center());
    EXPECT_TRUE(show.client.run(0.1).shows(isTied ? "Not yet" : "It is their turn"));
    const BattlePlayerModel& own = *show.model().player("player1");
    ASSERT_NE(own.target, "b5");
    show.client.hand().tap(stage.root().find("ground.fighters.b5")->toWorld({0, 60}));
    show.client.run(0.1);
    EXPECT_EQ(own.target == "b5", !isTied) << "nor does a tied hand aim";
  }
}

/// Whoever has played a card may be done, too. In the next round everybody waits once more.
TEST(BattleScene, ARoundIsOverWhenThePlayerIsDone) {
  BattleSetup setup = battleOfHeroes();
  setup.mode = "TurnBased";
  setup.breakingEnabled = setup.playerA.ai.enabled = setup.playerB.ai.enabled = false;
  Show show({.session = session(setup)});
  for (const int round : {1, 2}) {
    show.client.hand().waitFor([&] { return show.model().turn == "player1"; }, "the own turn", 60);
    show.client.run(2).tap("panel1.card1").run(60);
    EXPECT_EQ(show.model().turn, "player1") << "round " << round;
    show.client.tap("turn.btn_done").hand().waitFor([&] { return show.model().turn == "player2"; }, "theirs", 60);
  }
}

struct TheirScene : Show {
  explicit TheirScene(const BattleSetup& battle = setup()) : Show({.session = session(battle)}) {
    client.wait("turn.btn_done").tap("turn.btn_done");
    client.hand().waitFor([this] { return isTold(); }, "how to interrupt", 60);
  }
  static BattleSetup setup() {
    BattleSetup setup = battleOfHeroes();
    setup.playerA.ai.enabled = false;
    setup.playerA.energy.base = setup.playerA.energy.capacity;
    for (auto& place : setup.playerA.waves[0].formation) place.fighter.rp = 1000;
    return setup;
  }
  bool isTold() const { return client.shows("to interrupt them, for"); }
};

/// A blow is shorter than the words that explain what can be done about it.
TEST(BattleScene, WhoeverCouldInterruptThemIsWaitedFor) {
  for (const char* choice : {"panel1.unique", "turn.btn_done", "panel1.card1"}) {
    TheirScene show;
    const double since = show.model().time;
    show.client.run(1);
    EXPECT_NEAR(show.model().time, since, 100);
    if (std::string(choice) == "panel1.card1") {
      show.client.tap(choice).run(1.2).tap(choice).run(1.2);
      EXPECT_NEAR(show.model().time, since, 100) << "who taps slowly may have missed the face";
      show.client.tap(choice).run(0.2);
    }
    show.client.tap(choice).run(2);
    EXPECT_GT(show.model().time, since + 1500) << choice;
    EXPECT_EQ(show.model().player("player2")->combo.broken, std::string(choice) == "panel1.unique") << choice;
    EXPECT_FALSE(show.isTold()) << "once in a scene";
    EXPECT_EQ(show.client.shows("After an interruption cards can follow"), std::string(choice) == "panel1.unique");
  }
}

TEST(BattleScene, WhoeverInterruptsWithTwoTapsHasInterruptedOnce) {
  TheirScene show;
  show.client.run(1).tap("panel1.unique").run(0.15).tap("panel1.unique");
  for (int i = 0; i < 40; ++i, show.client.run(0.1))
    ASSERT_FALSE(show.client.shows("Your cards first") || show.client.shows("Needs full Flair"));
  EXPECT_TRUE(show.client.shows("After an interruption cards can follow"));
}

TEST(BattleScene, WhoeverDoesNotInterruptThemSeesTheFightGoOn) {
  TheirScene show;
  const double first = show.model().time;
  show.client.run(60);
  EXPECT_NEAR(show.model().time, first, 100) << "nobody is hurried who meets it for the first time";
  show.client.tap("turn.btn_done").hand().wait("Your turn", 60);
  show.client.wait("turn.btn_done").tap("turn.btn_done");
  show.client.hand().waitFor([&] { return show.isTold(); }, "how to interrupt", 60);
  const double since = show.model().time;
  show.client.run(8);
  EXPECT_NEAR(show.model().time, since, 100) << "there is time to read and to choose a face";
  EXPECT_TRUE(show.client.shows("Go on 3")) << "or to see that nothing hangs";
  EXPECT_TRUE(show.client.shows("Else they go on.")) << "nobody promises to wait";
  show.client.run(4);
  EXPECT_GT(show.model().time, since + 1000);
  EXPECT_FALSE(show.isTold());
  EXPECT_FALSE(show.model().player("player2")->combo.broken);
}

TEST(BattleScene, WhoeverHasInterruptedThemReadsWhatItTook) {
  BattleSetup setup = TheirScene::setup();
  setup.playerA.energy.base = rules::kBreakCost;
  setup.playerA.energy.speedRate = 0;
  // Nobody else could follow.
  auto& team = setup.playerA.waves[0].formation;
  for (std::size_t i = 1; i < team.size(); ++i) team[i].fighter.rp = 0;
  TheirScene show(setup);
  show.client.run(1).tap("panel1.unique").hand().wait("To interrupt them took your light", 30);
}

TEST(BattleScene, NobodyWaitsForARivalWhoHasPlayed) {
  BattleSetup setup = battleOfHeroes();
  setup.breakingEnabled = setup.playerA.ai.enabled = false;
  setup.comboTimeout = 9000;
  // It keeps some light.
  setup.playerB.energy.base = setup.playerB.energy.capacity;
  setup.playerB.ai.rules[0].actions = {"SKILL_NORMAL"};
  Show show({.session = session(setup)});
  const auto strikes = [&] { return std::ranges::any_of(show.model().roles(), &BattleRoleModel::works); };
  show.client.wait("turn.btn_done").tap("turn.btn_done");
  show.client.hand().waitFor([&] { return show.model().player("player2")->combo.count == 3; }, "their scene", 60);
  show.client.hand().waitFor([&] { return !strikes(); }, "their last blow");
  const double since = show.model().time;
  show.client.hand().waitFor([&] { return !show.model().comboPlayer(); }, "the end of their scene", 2);
  EXPECT_GT(show.model().time - since, 4000) << "the battle itself knows nothing of it";
}

/// What becomes of taps: everybody has full Flair, and two heroes hold three cards each. Against the theatre it is the
/// same in every chapter, whether scenes can be interrupted or not.
class Taps : public testing::TestWithParam<bool> {
 protected:
  explicit Taps(std::size_t heroes = 2) {
    setup.breakingEnabled = GetParam();
    setup.playerA.waves[0].formation.resize(heroes);
    for (auto& place : setup.playerA.waves[0].formation) place.fighter.rp = 1000;
  }
  /// Taps one after another, each with the seconds that follow. Answers the prices of the cards in the player's latest
  /// turn, and a star for each Showpiece.
  std::string play(const std::vector<std::pair<const char*, double>>& taps) {
    if (!show) {
      show.emplace(BattlePlay{.session = byHand(setup, "TANK"), .director = director});
      show->client.wait("panel1.card1").run(5);
    }
    for (const auto& [thing, seconds] : taps) show->client.tap(thing).run(seconds);
    const BattlePlayerModel::Combo& combo = show->model().player("player1")->combo;
    std::string played;
    for (const int cost : combo.costs) played += std::to_string(cost);
    return played + std::string(static_cast<std::size_t>(combo.count) - combo.costs.size(), '*');
  }
  /// When the last one of a wave is falling, or others come. Answers the rival, whose scene begins then.
  const BattlePlayerModel& tapTooLate(const char* thing, double seconds = 0.1) {
    setup.playerA.ai.enabled = false;
    setup.playerB.waves = {wave("b", 1, 0.01), wave("c", 6)};
    show.emplace(BattlePlay{.session = session(setup)});
    show->client.wait("panel1.card1").run(3);
    play({{"panel1.card1", seconds}, {thing, 0.1}});
    const BattlePlayerModel& theirs = *show->model().player("player2");
    show->client.hand().waitFor([&] { return theirs.combo.running; }, "their scene", 30);
    return theirs;
  }
  BattleSetup setup = battleOfHeroes();
  decltype(BattlePlay::director) director;
  std::optional<Show> show;
};
struct TapsOfSix : Taps {
  TapsOfSix() : Taps(6) {}
};
INSTANTIATE_TEST_SUITE_P(InEveryChapter, Taps, testing::Bool());
INSTANTIATE_TEST_SUITE_P(InEveryChapter, TapsOfSix, testing::Bool());
constexpr const char *kSoon = "That one comes in a moment", *kNextTurn = "What you tapped comes in your next turn",
                     *kEarlier = "You tapped it earlier: here it comes";

TEST_P(Taps, AreWaitedFor) {
  EXPECT_EQ(play({{"panel1.card3", 1.5}, {"panel1.card1", 10}}), "31") << "until whoever strikes is back";
  EXPECT_EQ(play({{"panel2.card1", 0.2}}), "311") << "time stood still for the other one";
}

TEST_P(Taps, ComeInTheirOrder) {
  EXPECT_EQ(play({{"panel1.card1", 0.2}, {"panel1.card2", 0.2}, {"panel2.card1", 12}}), "121");
}

TEST_P(Taps, ComeInTheSameTurnWithoutAWord) {
  play({{"panel1.card1", 0.2}, {"panel1.card2", 0.2}, {"panel1.card3", 0.2}});
  for (int i = 0; i < 60; ++i, show->client.run(0.2)) ASSERT_FALSE(show->client.shows(kEarlier));
  EXPECT_EQ(play({}), "123");
}

/// However the hand hurries: no card could follow, and nobody should have to know that.
TEST_P(Taps, OnAFaceWaitForAllCardsAndDoneShinesForWhoeverOnlyLooks) {
  const auto shines = [&] {
    return dynamic_cast<Button&>(show->client.hand().require("turn.btn_done")).rank() == Button::Rank::Main;
  };
  EXPECT_EQ(play({{"panel1.unique", 1}}), "");
  EXPECT_FALSE(shines()) << "the cards come first";
  EXPECT_EQ(play({{"panel1.card1", 0.4}, {"panel2.card1", 12}}), "11");
  EXPECT_TRUE(shines()) << "or it would look as if the fight hung";
  look(show->client, "showpiece-waits.png");
  EXPECT_EQ(play({{"turn.btn_done", 4}}), "11*");
  EXPECT_FALSE(shines());
}

TEST_P(Taps, OnAFaceLoseNoCardsToAnImpatientEnter) {
  EXPECT_EQ(play({{"panel1.unique", 0.1}}), "");
  for (int press = 0; press < 12; ++press) show->client.client().stage().key(Key::Enter), show->client.run(0.8);
  EXPECT_EQ(play({{"panel1.card1", 4}}), "1");
}

/// In a new wave another one lies in its place, while the thumb is still there.
TEST_P(Taps, OnACardMeanNoOtherCard) {
  setup.playerA.ai.enabled = false;
  setup.playerB.waves = {wave("b", 1, 0.01), wave("c", 6)};
  show.emplace(BattlePlay{.session = session(setup)});
  show->client.wait("panel1.card1").run(3);
  const Vec2 card = show->client.hand().require("panel1.card1").worldBounds().center();
  for (int tap = 0; tap < 10; ++tap) show->client.hand().tap(card), show->client.run(0.2);
  EXPECT_TRUE(show->model().taps.empty());
}

TEST(BattleScene, ADoubleTapOnAutoSwitchesItOnce) {
  Show show({.session = byHand(battleOfHeroes(), "1")});
  const Vec2 button = show.client.run(2).hand().require("buttons.btn_auto").worldBounds().center();
  for (int tap = 0; tap < 2; ++tap) show.client.hand().tap(button), show.client.run(0.25);
  EXPECT_TRUE(show.client.shows("Your side plays by itself now"));
}

TEST(BattleScene, EnterLeavesAutoOn) {
  Show show({.session = byHand(battleOfHeroes(), "1")});
  show.client.run(2).tap("buttons.btn_auto").run(3).client().stage().key(Key::Enter);
  EXPECT_FALSE(show.client.run(0.5).shows("You play it yourself now"));
}

TEST(BattleScene, ADoubleTapOnTheSpeedIsOneStep) {
  Show show({.session = byHand(battleOfHeroes(), "1")});
  const Vec2 button = show.client.run(2).hand().require("buttons.btn_speed").worldBounds().center();
  for (const char* speed : {"×2", "×3", "×1"}) {
    for (int tap = 0; tap < 2; ++tap) show.client.hand().tap(button), show.client.run(0.25);
    EXPECT_EQ(show.client.run(0.4).text("buttons.btn_speed"), speed);
  }
}

TEST_P(Taps, OnCardsAfterAShowpieceAreRefused) {
  EXPECT_EQ(play({{"panel2.card1", 0.2}, {"panel1.unique", 0.2}, {"turn.btn_done", 1.8}, {"panel1.card1", 0.1}}), "1*");
  EXPECT_TRUE(show->client.shows("No card can follow a Showpiece"));
}

TEST_P(Taps, OnAFaceWaitForTheFlairOfACard) {
  setup.playerA.waves[0].formation[0].fighter.rp = 900;
  EXPECT_EQ(play({{"panel1.card1", 0.2}, {"panel1.unique", 2}, {"turn.btn_done", 6}}), "1*");
}

TEST_P(Taps, OnAFaceLeaveANewTurnToTheCards) {
  setup.playerB.waves = {wave("b", 1, 0.01), wave("c", 6)};
  setup.playerA.energy = {.base = 9000, .speedRate = 0.01};
  for (const double after : {0.1, 0.3}) {
    show.reset();
    EXPECT_EQ(play({{"panel1.card1", after}, {"panel2.unique", 12}, {"panel2.unique", 1}}), "1") << "however often";
    EXPECT_EQ(play({{"turn.btn_done", 3}}), "*");
  }
}

TEST_P(Taps, OnAFaceBeginANewTurnWithoutCards) {
  setup.playerB.waves = {wave("b", 1, 0.01), wave("c", 6)};
  setup.playerA.energy = {.base = 1000, .speedRate = 0.01};
  EXPECT_EQ(play({{"panel1.card1", 0.1}, {"panel2.unique", 12}}), "1*") << "given back, for nobody was left to hit";
  EXPECT_EQ(play({{"panel2.unique", 4}}), "*");
}

/// The battle gives a card back that is on its way to the last one who falls.
TEST_P(Taps, ThatMissTheLastOneComeInTheNextTurn) {
  setup.playerB.waves = {wave("b", 1, 0.01), wave("c", 6)};
  play({{"panel1.card1", 0.1}, {"panel2.card1", 0}});
  show->client.hand().wait(kNextTurn, 8);
  show->client.hand().wait(kEarlier, 8);
}

TEST_P(TapsOfSix, ThatMissTheLastOneComeInTheNextTurn) {
  setup.playerB.waves = {wave("b", 1, 0.01), wave("c", 6)};
  play({{"panel1.card1", 0}});
  const BattlePlayerModel& player = *show->model().player("player1");
  show->client.hand().waitFor([&] { return whyNotOpen(show->model(), player) == WhyNot::NoFoes; }, "the last blow");
  play({{"panel2.card1", 0}});
  EXPECT_TRUE(show->client.shows(kNextTurn));
  show->client.hand().wait(kEarlier, 20);
}

TEST_P(TapsOfSix, OnAFaceLoseNothingWhenGoldComesJustThen) {
  play({{"btn_speed", 1}, {"btn_speed", 1}, {"panel1.card1", 0}});
  const BattlePlayerModel& player = *show->model().player("player1");
  const auto isGold = [&] { return gradeAt(show->model(), player, show->model().tapTime()) == ComboGrade::Perfect; };
  show->client.hand().waitFor(isGold, "gold");
  EXPECT_EQ(play({{"panel3.unique", 0.2}, {"panel2.card1", 6}, {"turn.btn_done", 4}}), "22*");
}

/// Selza's last one runs a skill that no table describes.
TEST_P(Taps, ThatRestOnAFaceReadItsShowpiece) {
  for (SkillData& skill : setup.playerA.waves[0].formation[0].fighter.skills)
    if (skill.kind == SkillKind::Unique) skill.id = "SK_H015_A4_Break", skill.proto = "SK_H015_A4_Awaken_Break";
  play({});
  Stage& stage = show->client.client().stage();
  stage.touch({.phase = Touch::Phase::Began, .at = stage.root().find("panel1.unique")->worldBounds().center()});
  show->client.run(1);
  EXPECT_TRUE(show->client.shows("Whole Crate"));
}

/// A blow that is longer than the bar takes neither cards nor light from whoever plays alone.
TEST_P(Taps, OnTheLastOneWhoStandsGoOn) {
  setup.playerA.waves[0].formation.resize(1);
  EXPECT_EQ(play({{"panel1.card3", 0.3}, {"panel1.card1", 60}}), "31") << "tapped ahead";
  EXPECT_EQ(play({{"panel1.card2", 60}}), "312") << "tapped after a long thought";
}

/// Else they would cost three lights that nobody has offered.
TEST_P(Taps, OnAFaceInterruptNobodyUnlessTheyAreMadeThen) {
  const BattlePlayerModel& theirs = tapTooLate("panel2.unique");
  show->client.run(0.5);
  EXPECT_TRUE(theirs.combo.running);
  EXPECT_TRUE(show->client.shows(GetParam() ? "again to interrupt them, for 3 lights" : kNextTurn));
  play({{"panel2.unique", 0.1}});
  EXPECT_EQ(theirs.combo.broken, GetParam());
  EXPECT_FALSE(show->client.shows(kNextTurn)) << "taken back";
}

/// Not by themselves either, where nobody could know yet that there would be somebody to interrupt.
TEST_P(Taps, OnAFaceBeforeTheirSceneInterruptNobody) {
  const BattlePlayerModel& theirs = tapTooLate("panel2.unique", 1.5);
  show->client.run(0.5);
  EXPECT_TRUE(theirs.combo.running);
}

/// It was meant for the own turn, which has just ended.
TEST(BattleScene, AFingerOnItsWayInterruptsNobody) {
  TheirScene show;
  const BattlePlayerModel& theirs = *show.model().player("player2");
  show.client.tap("panel1.unique").run(0.5);
  EXPECT_FALSE(theirs.combo.broken);
  EXPECT_TRUE(show.client.shows("again to interrupt them, for 3 lights"));
  const double since = show.model().time;
  show.client.run(2);
  EXPECT_NEAR(show.model().time, since, 100) << "they wait for an answer";
  show.client.tap("turn.btn_done").run(2);
  EXPECT_GT(show.model().time, since + 1500);
  EXPECT_FALSE(theirs.combo.broken);
}

/// Everybody waits for an answer, so what comes later is told later.
TEST_P(Taps, ForTheNextTurnHideNoChanceToInterrupt) {
  tapTooLate("panel2.card1");
  show->client.hand().wait(GetParam() ? "Their turn waits for you" : kNextTurn, 10);
}

/// An interruption is chosen for its own sake, and the light that it leaves is the player's.
struct TapsBeforeAnInterruption : Taps {};
INSTANTIATE_TEST_SUITE_P(WhereScenesCanBeInterrupted, TapsBeforeAnInterruption, testing::Values(true));

TEST_P(TapsBeforeAnInterruption, LieInTheHandAgain) {
  tapTooLate("panel2.card1");
  show->client.hand().wait("to interrupt them, for", 10);
  show->client.run(1);
  EXPECT_TRUE(show->model().isPromised("a2", show->model().role("a2")->cards().front().id));
  EXPECT_EQ(play({{"panel1.unique", 8}}), "*");
  EXPECT_EQ(play({{"panel2.card1", 2}}), "1*") << "it can still follow";
}

/// In live fights a tap belongs to its moment.
struct QuickTaps : Taps {
  QuickTaps() {
    director = [](BattleSession& session) { return std::make_unique<BattleDirector>(session.simulator()); };
  }
};
INSTANTIATE_TEST_SUITE_P(Live, QuickTaps, testing::Values(true));

TEST_P(QuickTaps, OnWhoeverIsBusySendTheHandToOthers) {
  // Only the long one keeps him until the bar is over.
  EXPECT_EQ(play({{"panel1.card3", 0.8}, {"panel1.card1", 0.1}}), "3");
  EXPECT_TRUE(show->client.shows("Busy until another one plays"));
  EXPECT_EQ(play({{"panel2.card1", 0.1}}), "31");
}

TEST_P(QuickTaps, OnALoneFighterMayComeEarly) {
  setup.playerA.waves[0].formation.resize(1);
  setup.comboTimeout = 4500;
  EXPECT_EQ(play({{"panel1.card1", 0.6}, {"panel1.card2", 0.1}}), "1");
  EXPECT_TRUE(show->client.shows(kSoon));
  EXPECT_FALSE(show->client.shows("combo_bar")) << "nobody can miss it yet";
  show->client.run(2.5);
  EXPECT_EQ(play({}), "12");
}

TEST_P(QuickTaps, OnAFaceWaitForCardsAndForAnotherFace) {
  EXPECT_EQ(play({{"panel1.unique", 0.5}, {"panel2.unique", 0.1}}), "*") << "the bar opens near its end";
  EXPECT_TRUE(show->client.shows(kSoon));
  EXPECT_EQ(play({{"panel2.unique", 4}}), "**");
  show.reset();
  setup.comboTimeout = 4500;
  EXPECT_EQ(play({{"panel1.card1", 0.6}, {"panel1.card2", 0.1}, {"panel2.unique", 6}}), "12*");
}

TEST(BattleScene, TheOthersHoldMoreCardsWhenSomebodyFolds) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.ai.enabled = setup.breakingEnabled = false;
  setup.playerA.waves[0].formation.pop_back();
  setup.playerA.waves[0].formation[0].fighter.hp = 1;
  Show show({.session = session(setup)});
  show.client.wait("panel1.card1");
  for (int i = 0; i < 60 && !show.client.shows("so each holds 2 cards now"); ++i) {
    const std::string card = "panel" + std::to_string(1 + i % 5) + ".card1";
    for (const std::string& thing : {card, std::string("turn.btn_done")})
      if (show.client.run(0.5).shows(thing)) show.client.tap(thing);
  }
  EXPECT_TRUE(show.client.shows("so each holds 2 cards now"));
}

/// The first card has just been seen, and nobody looks whether "Done" is there.
TEST(BattleScene, HastyTapsCount) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.ai.enabled = setup.breakingEnabled = false;
  Show show({.session = session(setup)});
  Node& stage = show.client.client().stage().root();
  show.client.wait("panel1.card1")
      .run(kGlance + 0.05)
      .hand()
      .tap(stage.find("op.panel1.card1")->worldBounds().center());
  show.client.run(0.1);
  EXPECT_EQ(show.model().player("player1")->combo.count, 1);
  const Vec2 done = stage.find("turn.btn_done")->worldBounds().center();
  const auto isTheirs = [&] { return show.client.shows("Their turn, then yours"); };
  for (int i = 0; i < 40 && !isTheirs(); ++i) show.client.run(0.3).hand().tap(done);
  EXPECT_TRUE(isTheirs());
}

/// The cards come up where the last words of a talk were tapped away.
TEST(BattleScene, WhoeverTapsThroughATalkPlaysNoCard) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.ai.enabled = setup.breakingEnabled = false;
  Show show({.session = session(setup)});
  for (int i = 0; i < 100 && !show.client.shows("panel1.card1"); ++i) show.client.run(0.1).hand().tap({20, 400});
  auto& card = *static_cast<SkillCardWidget*>(show.client.client().stage().root().find("op.panel1.card1"));
  const auto playFirst = [&] {
    show.client.hand().tap(card.worldBounds().center());
    show.client.run(0.1);
    return show.model().player("player1")->combo.count;
  };
  EXPECT_FALSE(card.payable()) << "nor does it look as if it could be played";
  EXPECT_FALSE(show.client.shows("Your turn"));
  EXPECT_EQ(playFirst(), 0);
  show.client.run(0.5);
  EXPECT_TRUE(card.payable());
  EXPECT_TRUE(show.client.shows("Your turn"));
  EXPECT_EQ(playFirst(), 1);
}

/// Their last blow has landed, and a hasty finger is there before the sign.
TEST(BattleScene, ATapJustBeforeTheTurnCounts) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.ai.enabled = setup.breakingEnabled = false;
  double begins = 0;
  for (const double before : {0.0, 1.3, 4.0}) {
    Show show({.session = session(setup)});
    show.client.wait("panel1.card1").run(60).tap("panel1.card1").run(20).tap("turn.btn_done");
    show.client.hand().wait("Their turn, then yours", 5);
    const double since = show.client.clock().seconds();
    if (before > 0) {
      ASSERT_GT(begins, before);
      show.client.run(begins - before).tap("panel2.card1");
    }
    show.client.hand().wait("Your turn", 30);
    begins = show.client.clock().seconds() - since;
    show.client.run(0.5);
    EXPECT_EQ(show.model().player("player1")->combo.running, before == 1.3) << before;
  }
}

/// What happens is told while it is read, and whoever leaves then reads the rest.
TEST(BattleScene, WhoeverLeavesAtAnEventHasSeenItOnce) {
  BattleScreen* screen = nullptr;
  Connection listening;
  BattlePlay play{.session = byHand(battleOfHeroes(), "TANK")};
  play.opened = [&](BattleScreen& opened) {
    screen = &opened;
    listening = opened.told().connect([&](const Timeline&, const RecordedEvent& event) {
      if (event.name() == record::WaveComing::kName) screen->leave();
    });
  };
  Show show(std::move(play));
  show.client.run(0.5);
  EXPECT_EQ(show.model().player("player1")->wave, 1);
  EXPECT_EQ(show.model().end.reason, "PLAYER_LEFT");
}

/// On both sides of the field everybody can be aimed at, whatever the window's shape, and every own cell can be
/// reached.
TEST(BattleScene, FingersReachTheEdges) {
  BattleSetup setup = battleOfHeroes();
  setup.fieldCapacity = kBFCapacity9;
  constexpr int kFoes[] = {1, 3, 5, 7, 8, 9};
  for (std::size_t i = 0; i < 6; ++i) setup.playerB.waves[0].formation[i].pos = {kFoes[i]};
  setup.playerA.waves[0].formation.resize(1);
  for (const Size screen : {Size{1386, 640}, Size{1136, 852}}) {
    Show show({.session = byHand(setup, "TANK")}, screen);
    const auto own = [&]() -> const BattlePlayerModel& { return *show.model().player("player1"); };
    show.client.wait("panel1.card1").run(2);
    for (const char* foe : {"b4", "b5", "b6", "b2"}) {
      Node& figure = *show.client.client().stage().root().find(std::string("ground.fighters.") + foe);
      show.client.hand().tap(figure.toWorld({0, 60}));
      show.client.run(0.1);
      EXPECT_EQ(own().target, foe) << screen.width;
    }
    const Node& ground = *show.client.client().stage().root().find("ground.fighters");
    const Vec2 corner = ground.toWorld(GroundMapper(kBFCapacity9).cell(kBattleSideA, 9));
    show.client.drag("hero1", corner - show.client.client().stage().root().find("hero1")->worldBounds().center())
        .run(1);
    ASSERT_TRUE(show.model().role("s1")) << screen.width;
    EXPECT_EQ(show.model().role("s1")->cell, 9) << screen.width;
  }
}

TEST(BattleScene, ACalledHeroWaitsForItsMoment) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.resize(4);
  setup.playerA.substitutes = {hero("s2", "H002", "DPS")};
  Show show({.session = byHand(setup, "DPS")});
  show.client.wait("panel1.card1").run(3).tap("panel1.card1").run(0.3);
  ASSERT_TRUE(show.model().comboPlayer());
  show.client.tap("hero1").run(0.3);
  EXPECT_FALSE(show.model().role("s1")) << "nobody walks into a running scene";
  Node& fighters = *show.client.client().stage().root().find("ground.fighters");
  ASSERT_TRUE(fighters.find("H026 6")) << "strikers stand behind";
  const auto at = [&](int cell) { return fighters.toWorld(GroundMapper().cell(kBattleSideA, cell) + Vec2{0, 60}); };
  Stage& stage = show.client.client().stage();
  stage.touch({.phase = Touch::Phase::Began, .at = at(6)});
  stage.cancelTouches();
  EXPECT_TRUE(fighters.find("H026 6")) << "a finger that means nothing sends nobody away";
  stage.touch({.phase = Touch::Phase::Began, .at = at(6)});
  stage.touch({.phase = Touch::Phase::Moved, .at = at(5)});
  stage.touch({.phase = Touch::Phase::Ended, .at = at(5)});
  show.client.run(8);
  ASSERT_TRUE(show.model().role("s1"));
  EXPECT_EQ(show.model().role("s1")->cell, 5) << "a finger may take it elsewhere meanwhile";
  show.client.tap("hero2").run(8);
  EXPECT_TRUE(show.model().role("s2"));
}

/// With a full lantern everybody waits for the player, but not before somebody who is still on the way in.
TEST(BattleScene, ACalledHeroHasCardsThoughTheLanternIsFull) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.energy.base = setup.playerA.energy.capacity;
  setup.playerA.waves[0].formation.pop_back();
  Show show({.session = byHand(setup, "TANK")});
  show.client.wait("hero1").run(9);
  const double time = show.model().time;
  show.client.run(1);
  ASSERT_EQ(show.model().time, time) << "they wait";
  show.client.tap("hero1").run(6);
  ASSERT_TRUE(show.model().role("s1"));
  EXPECT_FALSE(show.model().role("s1")->cards().empty());
}

/// The record says nothing of the moment that an entrance takes, and the face shines.
TEST(BattleScene, AFaceThatIsTappedWhileAHeroEntersPlaysRightAfterwards) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.pop_back();
  setup.playerA.waves[0].formation[1].fighter.rp = 1000;
  // No card can be paid for.
  setup.playerA.energy = {.base = 0, .speedRate = 0};
  Show show({.session = byHand(setup, "TANK")});
  show.client.wait("hero1").run(4).tap("hero1").run(0.3);
  ASSERT_TRUE(show.model().role("s1"));
  show.client.tap("panel2.unique").run(2);
  EXPECT_EQ(show.model().player("player1")->combo.count, 1);
}

/// Else it would stand there in grey among those who have come, and nobody would wait for the player any more.
TEST(BattleScene, ACalledHeroStandsBackWhenTheNextWaveTakesItsCell) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves = {wave("a", 1), wave("c", 6)};
  const auto session = byHand(setup, "TANK");
  Show show({.session = session});
  show.client.wait("panel1.card1").run(3).tap("panel1.card1").run(0.3).tap("hero1").run(0.1);
  Node& fighters = *show.client.client().stage().root().find("ground.fighters");
  EXPECT_TRUE(fighters.find("H026 2")) << "it waits";
  BattleContext& battle = session->simulator().battle();
  battle.health().applyInstantDeath(nullptr, *battle.findUnit("a1"));
  show.client.hand().waitFor([&] { return show.model().role("c6"); }, "the next wave", 9);
  show.client.run(3);
  EXPECT_FALSE(fighters.find("H026 2"));
}

/// One thumb reads who has folded while the other one calls somebody in that place.
TEST(BattleScene, WhatAFingerReadsGoesWithWhomItReads) {
  const auto session = byHand(battleOfHeroes(), "TANK");
  Show show({.session = session});
  show.client.wait("panel1.card1").run(3);
  BattleContext& battle = session->simulator().battle();
  battle.health().applyInstantDeath(nullptr, *battle.findUnit("a1"));
  show.client.run(1);
  Stage& stage = show.client.client().stage();
  const Vec2 folded = stage.root().find("panel1.unique")->worldBounds().center();
  stage.touch({.id = 1, .phase = Touch::Phase::Began, .at = folded});
  ASSERT_TRUE(show.client.run(0.6).shows("desc"));
  const Vec2 waiting = stage.root().find("hero1")->worldBounds().center();
  stage.touch({.id = 2, .phase = Touch::Phase::Began, .at = waiting});
  stage.touch({.id = 2, .phase = Touch::Phase::Ended, .at = waiting});
  show.client.hand().waitFor([&] { return show.model().role("s1"); }, "the hero", 5);
  stage.touch({.id = 1, .phase = Touch::Phase::Ended, .at = folded});
  EXPECT_FALSE(show.client.run(0.5).shows("desc"));
}

TEST(BattleScene, WhoWatchesCallsNobodyAndReadsNamesAsTheyAre) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.pop_back();
  setup.playerB.id = "1_7";
  setup.playerB.prof = Value::map({{"name", "#Battle_Won"}});
  const auto fought = byHand(setup, "DPS");
  for (int frame = 0; frame < 300; ++frame) fought->simulator().step();
  const auto records = std::make_shared<BattleRecorder>();
  ASSERT_TRUE(records->restoreRecords(fought->records().dumpRecords()));
  Show show({.records = records});
  show.client.wait("Tonight: #Battle_Won").wait("hero1").run(1);
  Node& root = show.client.client().stage().root();
  show.client.hand().tap(root.find("hero1")->worldBounds().center());
  show.client.run(0.2);
  EXPECT_FALSE(root.find("ground.fighters.H026 6")) << "a grey figure among fighters";
}

/// Not back into their own front row, on whichever side of the screen that is.
TEST(BattleScene, WhoeverPlaysInTheMiddleStandsBetweenTheSides) {
  for (const int capacity : {kBFCapacity6, kBFCapacity9})
    for (const int viewer : {kBattleSideA, kBattleSideB}) {
      const GroundMapper mapper(capacity, viewer);
      const auto towardsB = [&](const BattlePosition& at) { return mapper.place(at).x * static_cast<float>(viewer); };
      EXPECT_EQ(towardsB({0, 0, 2}), 0);
      EXPECT_GT(towardsB({0, -1, 2}), 0) << "a step towards the rivals of side A";
      EXPECT_LT(towardsB({0, -1, 2}), towardsB(BattlePosition::ofCell(kBattleSideB, 2)));
      EXPECT_EQ(towardsB({0, 1, 2}), -towardsB({0, -1, 2}));
    }
}

TEST(BattleScene, ScriptsMoveFighters) {
  const auto records = std::make_shared<BattleRecorder>();
  ASSERT_TRUE(records->restoreRecords(parseJson(R"({"frames": 300, "timelines": [
    {"id": "$MAIN", "events": [[0, "Start"], [1, "GoFighting"]]},
    {"id": "p", "type": "BattlePlayer", "events": [[0, "NewPlayer", {"id": "p", "side": 1}], [1, "StartComboCD"], [9, "EndComboCD"]]},
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [40, "MoveWithDur", {"pos": {"x": 0.3, "y": 0.5}, "dur": 300}], [80, "Teleport", {"style": 1}],
        [81, "AddEffect", {"animName": "tap", "name": "seal", "offset": {"x": 0, "y": 100}}], [82, "DoUnitAct", {"act": "blow", "loop": 3}],
        [120, "RmEffect", {"name": "seal"}], [121, "SetRelPos", {"cellId": -4}],
        [122, "ActEfft", {"act": 1, "evts": [["u", "Hurt", {"raw": 5, "val": 4}], ["ghost", "Hurt", {}], 7]}],
        [160, "Drop", {"items": [{"type": "gold", "count": 3}]}], [161, "RmUnit"]]}]})")
                                          .value));
  Show show({.records = records});
  const GroundMapper mapper;
  const auto at = [&](Vec2 place) {
    Node* figure = show.client.client().stage().root().find("ground.fighters.u");
    return figure && (figure->position() - place).length() < 8;
  };
  show.playTo(70);
  EXPECT_TRUE(at(mapper.view(Vec2{0.3f, 0.5f})));
  int blows = 0;
  auto& figure = dynamic_cast<Figure&>(*show.client.client().stage().root().find("ground.fighters.u")->children()[0]);
  const Connection counted = figure.onCue([&](std::string_view) { ++blows; });
  show.playTo(90);
  EXPECT_TRUE(at(mapper.view(Vec2{0, 0.5f})));
  EXPECT_TRUE(show.client.client().stage().root().find("ground.fighters.u.seal"));
  show.playTo(140);
  EXPECT_EQ(blows, 3);
  EXPECT_TRUE(at(mapper.cell(kBattleSideB, 4)));
  EXPECT_FALSE(show.client.client().stage().root().find("ground.fighters.u.seal"));
  EXPECT_EQ(show.model().role("u")->hp, 4);
  show.playTo(170);
  EXPECT_FALSE(show.client.client().stage().root().find("ground.fighters.u"));
}

/// Else a finger that is on its way would play its neighbour. Nor does it mean one that has come this moment.
TEST(BattleScene, CardsKeepTheirPlacesWhenNewOnesCome) {
  Show show({.records = recordOf(R"(
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [1, "SCWRefresh", {"size": 2, "win": ["c1", "c2"], "new": [{"id": "c1", "cost": 2000}, {"id": "c2", "cost": 2000}]}],
        [100, "SCWRefresh", {"size": 2, "win": ["c3", "c2"], "del": ["c1"], "new": [{"id": "c3", "cost": 3000}]}]]})")});
  auto& screen = dynamic_cast<BattleMainMediator&>(*show.client.client().scene().topView());
  show.client.hand().waitFor([&] { return screen.find("u", "c2"); }, "the first cards", 3);
  const auto place = [&screen](const char* card) { return screen.find("u", card)->worldBounds().center(); };
  const Vec2 left = place("c1"), right = place("c2");
  show.playTo(98);
  show.client.client().stage().touch({.phase = Touch::Phase::Began, .at = left});
  show.client.hand().waitFor([&] { return screen.find("u", "c3"); }, "the new card", 5);
  show.client.client().stage().touch({.phase = Touch::Phase::Ended, .at = left});
  EXPECT_FALSE(show.client.run(0.05).shows("This fight plays by itself")) << "the finger was on the first one";
  for (const double seen : {0.2, 0.5}) {
    show.client.run(seen).hand().tap(left);
    EXPECT_EQ(show.client.run(0.05).shows("This fight plays by itself"), seen > 0.3);
  }
  show.client.run(1);
  EXPECT_EQ(place("c3"), left);
  EXPECT_EQ(place("c2"), right);
}

/// Somebody beside it holds more of them now.
TEST(BattleScene, ACardThatHasJustMovedTakesNoTap) {
  Show show({.records = recordOf(R"(
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 1}, "hp": 9, "hpMax": 9}],
        [1, "SCWRefresh", {"size": 1}], [100, "SCWRefresh", {"size": 3}]]},
    {"id": "v", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "v", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [1, "SCWRefresh", {"size": 1, "win": ["c"], "new": [{"id": "c", "cost": 2000}]}]]})")});
  auto& screen = dynamic_cast<BattleMainMediator&>(*show.client.client().scene().topView());
  show.playTo(98);
  const auto place = [&screen] { return screen.find("v", "c")->worldBounds().center(); };
  const Vec2 before = place();
  show.client.hand().waitFor([&] { return (place() - before).length() > 9; }, "its new place", 5);
  for (const double seen : {0.2, 0.5}) {
    show.client.run(seen).hand().tap(place());
    EXPECT_EQ(show.client.run(0.05).shows("This fight plays by itself"), seen > 0.3);
  }
}

TEST(BattleScene, WhoIsFrozenStandsStillUntilItThaws) {
  Show show({.records = recordOf(R"(
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [40, "AddBuff", {"id": "b", "disp": ["Freeze"]}], [80, "ClrBuff", {"id": "b"}],
        [90, "AddBuff", {"id": "c", "disp": ["Freeze"]}], [100, "Die"]]})")});
  const auto speedAt = [&](int frame) {
    show.playTo(frame);
    auto& screen = dynamic_cast<BattleMainMediator&>(*show.client.client().scene().topView());
    return static_cast<Figure*>(screen.find("u", ""))->speed();
  };
  EXPECT_EQ(speedAt(60), 0);
  EXPECT_EQ(speedAt(85), 1);
  EXPECT_EQ(speedAt(105), 1) << "whoever falls does fall";
}

/// Also for whoever plays fast.
TEST(BattleScene, ACurtainGoesUpAfterEverybodyHasTakenTheirPlace) {
  Show show({.session = session(4), .options = {.speed = 3}});
  show.client.wait("Places, everybody").wait("Curtain up!");
  EXPECT_FALSE(show.client.shows("Places, everybody")) << "nobody reads two at once";
}

/// The count comes up, and the camera leans, where the hero stands who has just played.
TEST(BattleScene, PraiseMakesRoomForTheCount) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.ai.enabled = false;
  setup.playerA.waves[0].formation[3].fighter.rp = 1000;
  Show show({.session = session(setup),
             .director = [](BattleSession& session) { return std::make_unique<BattleDirector>(session.simulator()); }});
  const BattlePlayerModel& player = *show.model().player("player1");
  show.client.wait("panel1.card1").run(1).tap("panel1.card1");
  show.client.hand().waitFor(
      [&] { return gradeAt(show.model(), player, show.model().tapTime()) == ComboGrade::Perfect; }, "gold");
  show.client.tap("panel4.unique").hand().wait("Perfect", 5);
  Node& count = *show.client.client().stage().root().find("combo");
  for (; show.client.shows("Perfect"); show.client.run(1 / 30.0))
    EXPECT_FALSE(show.client.hand().require("Perfect").worldBounds().meets(count.worldBounds()));
}

TEST(BattleScene, OneBalloonAfterAnother) {
  Show show({.records = recordOf(R"(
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

TEST(BattleScene, WhoeverOnlyWatchesReadsSoWhenTheCardsCome) {
  BattleSimulator battle(battleOfHeroes(), {3, 4});
  battle.run();
  Show show({.records = std::make_shared<BattleRecorder>(battle.records())});
  show.client.wait("panel1.card1").run(0.2);
  EXPECT_TRUE(show.client.shows("This fight plays by itself"));
}

TEST(BattleScene, WhoeverSpokeFirstIsReadFirst) {
  Show show({.records = recordOf(R"(
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [30, "Speak", {"stmts": [{"text": "I have no drum, Miss Cadra. Only luggage.", "dur": 2000}]}]]},
    {"id": "v", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "v", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [40, "Speak", {"stmts": [{"text": "Sorry! Was that a hat?", "dur": 2000}]}]]})")});
  show.client.wait("I have no drum").run(1);
  EXPECT_FALSE(show.client.shows("Was that a hat?"));
  show.client.run(1);
  EXPECT_TRUE(show.client.shows("I have no drum")) << "whatever the record gives it, it takes longer to read";
  show.client.run(4);
  EXPECT_FALSE(show.client.shows("I have no drum"));
  show.client.run(1);
  EXPECT_TRUE(show.client.shows("Was that a hat?")) << "nothing of its time is lost";
}

/// Whoever looks at the stage before the first card has time to read it.
TEST(BattleScene, WhatIsSaidFirstStandsUntilSomebodyPlays) {
  Show show({.records = recordOf(R"(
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

/// Whoever wears a Shadow shouts in every fight.
TEST(BattleScene, WhoeverShoutsAgainFindsOtherWords) {
  Show show({.records = recordOf(R"({"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [30, "PlayVFX", {"richText": "BattleCry_SoulSkill_H019_4"}],
        [125, "PlayVFX", {"richText": "BattleCry_SoulSkill_H019_4"}],
        [220, "PlayVFX", {"richText": "BattleCry_SoulSkill_H019_4"}]]})")});
  std::set<std::string> heard;
  for (const int frame : {35, 130, 225}) {
    show.playTo(frame);
    for (const char* number : {"", "_2", "_3", "_4", "_5"})
      if (const std::string words = testStrings().get(std::string("BattleCry_SoulSkill_H019_4") + number);
          show.client.shows(words))
        heard.insert(words);
  }
  EXPECT_GT(heard.size(), 1u);
}

TEST(BattleScene, NobodyShoutsIntoTheApplause) {
  auto records = std::make_shared<BattleRecorder>();
  ASSERT_TRUE(records->restoreRecords(parseJson(R"({"frames": 130, "timelines": [
    {"id": "$MAIN", "events": [[0, "Start"], [1, "GoFighting"], [100, "Finish", {"result": 1}]]},
    {"id": "p", "type": "BattlePlayer", "events": [[0, "NewPlayer", {"id": "p", "side": 1}]]},
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [95, "PlayVFX", {"richText": "Mind the paint!"}]]}]})")
                                          .value));
  Show show({.records = records});
  show.client.wait("Mind the paint!").wait("Applause!").run(0.3);
  EXPECT_FALSE(show.client.shows("Mind the paint!"));
}

TEST(BattleScene, WhoeverStandsAtTheEdgeIsReadWhole) {
  Show show({.records = recordOf(R"(
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": -1, "rank": 3, "lane": 2}, "hp": 9, "hpMax": 9}],
        [30, "Speak", {"stmts": [{"text": "I have no drum, Miss Cadra. Only luggage.", "dur": 2000}]}]]})")});
  show.client.wait("I have no drum").run(0.5);
  const Rect words = show.client.hand().require("I have no drum").worldBounds();
  EXPECT_GT(words.x, 0);
  EXPECT_LT(words.right(), show.client.client().stage().size().width);
}

/// Nobody's face, and nobody's health above it.
TEST(BattleScene, WhatIsSaidHidesNobody) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.ai.enabled = false;
  const auto session = qel::session(setup);
  Show show({.session = session});
  show.client.wait("panel1.card1").run(1);
  BattleContext& battle = session->simulator().battle();
  for (const std::string speaker : {"a1", "a2", "a3", "b1", "b2", "b3"}) {
    const std::string says = "The queue starts behind " + speaker;
    battle.record(*battle.findUnit(speaker), record::Speak{.stmts = {{.text = says}}});
    show.client.wait(says).run(0.3);
    const Rect words = show.client.hand().require(says).worldBounds();
    for (const BattleRoleModel& role : show.model().roles()) {
      auto& screen = dynamic_cast<BattleMainMediator&>(*show.client.client().scene().topView());
      auto& figure = *static_cast<Figure*>(screen.find(role.id, ""));
      const Vec2 head = figure.toWorld(figure.joint("head"));
      EXPECT_FALSE(words.contains(head) || words.contains(head + Vec2{0, 60})) << speaker << " hides " << role.id;
    }
    show.client.run(5);
  }
}

/// Whole teams shout as they run in.
TEST(BattleScene, ShoutsHideNeitherFacesNorEachOther) {
  const std::string who = "ABCDEFGHIJKL";
  std::string fighters =
      R"({"id": "q", "type": "BattlePlayer", "events": [[0, "NewPlayer", {"id": "q", "side": -1}]]})";
  for (int i = 0; i < 12; ++i) {
    const std::string team = i < 6 ? R"("owner": "p", "pos": {"side": 1)" : R"("owner": "q", "pos": {"side": -1)";
    const std::string rank = std::to_string(i / 3 % 2 + 1), lane = std::to_string(i % 3 + 1);
    fighters += R"(, {"id": ")" + who.substr(i, 1) + R"(", "type": "BattleFighter", "events": [
        [30, "SpawnUnit", {"id": ")" +
                who[i] + R"(", "hp": 9, "hpMax": 9, "anim": {"dur": 700}, )" + team + R"(, "rank": )" + rank +
                R"(, "lane": )" + lane + R"(}}],
        [30, "PlayVFX", {"fontSize": 22, "point": {"x": 0.5, "y": 1}, "richText": "Drinks for box )" +
                who[i] + R"("}]]})";
  }
  Show show({.records = recordOf(fighters)});
  show.playTo(60);
  std::vector<Rect> shouts;
  for (const char i : who) {
    const Rect words = show.client.hand().require(std::string("box ") + i).worldBounds();
    for (const Rect& other : shouts) EXPECT_LT(words.common(other).surface(), words.surface() / 10) << i;
    shouts.push_back(words);
  }
  auto& screen = dynamic_cast<BattleMainMediator&>(*show.client.client().scene().topView());
  for (const BattleRoleModel& role : show.model().roles()) {
    auto& figure = *static_cast<Figure*>(screen.find(role.id, ""));
    const Vec2 head = figure.toWorld(figure.joint("head"));
    for (const Rect& words : shouts) EXPECT_FALSE(words.contains(head)) << role.id;
  }
}

/// A number that lies over a balloon hides what somebody says.
TEST(BattleScene, NumbersGoRoundWhatIsSaid) {
  TestClient client;
  auto& numbers = client.client().stage().root().make<BattleNumbers>();
  const Rect said{500, 200, 180, 60};
  numbers.keepOff(said);
  numbers.showHurt("a1", {590, 190}, 1234, 1, 1);
  EXPECT_FALSE(numbers.children().front()->worldBounds().meets(said));
}

/// 14 and 21 are no 1421.
TEST(BattleScene, NumbersSideBySideStayTwo) {
  TestClient client;
  auto& numbers = client.client().stage().root().make<BattleNumbers>();
  for (const auto& [fighter, x, hurt] : {std::tuple{"b1", 590.f, 14}, {"b2", 612.f, 21}, {"b3", 570.f, 8}})
    numbers.showHurt(fighter, {x, 190}, hurt, 0, 1);
  client.run(0.2);
  const auto& shown = numbers.children();
  for (std::size_t i = 0; i < shown.size(); ++i)
    for (std::size_t other = 0; other < i; ++other) {
      const Rect one = shown[i]->worldBounds();
      EXPECT_FALSE((Rect{one.x - 10, one.y + 8, one.width + 20, one.height - 16}.meets(shown[other]->worldBounds())));
    }
}

TEST(BattleScene, NumbersLeaveRoomForTheSumOfAShowpiece) {
  Show show({.session = byHand(battleOfHeroes(), "TANK")});
  show.client.wait("panel1.card1").run(3);
  Node& root = show.client.client().stage().root();
  auto& total = dynamic_cast<BattleScreenEffectLayer&>(*root.find("effects")).total();
  total.begin();
  total.addDamageCount(1'234'567);
  show.client.run(0.5);
  const Rect sum = total.children().front()->worldBounds();
  auto& numbers = dynamic_cast<BattleNumbers&>(*root.find("ground.numbers"));
  numbers.showHurt("b1", numbers.fromWorld(sum.center()) - Vec2{0, 36}, 1234, 1, 1);
  EXPECT_FALSE(numbers.children().back()->worldBounds().meets(sum));
}

TEST(BattleScene, ShoutsGoRoundThoseWhoWait) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.pop_back();
  Show show({.session = byHand(setup, "TANK")});
  show.client.wait("hero1").run(1);
  Node& root = show.client.client().stage().root();
  const Rect card = root.find("hero1")->worldBounds();
  auto& numbers = dynamic_cast<BattleNumbers&>(*root.find("ground.numbers"));
  const auto isDodged = [&](Vec2 place) {
    numbers.showCry(numbers.fromWorld(place), "Tickets ready!", 20);
    show.client.run(1);
    return !numbers.children().back()->worldBounds().meets(root.find("hero1")->worldBounds());
  };
  EXPECT_TRUE(isDodged(card.center()));
  const Vec2 there = card.center() + Vec2{300, 60};
  Stage& stage = show.client.client().stage();
  stage.touch({.phase = Touch::Phase::Began, .at = card.center()});
  stage.touch({.phase = Touch::Phase::Moved, .at = there});
  EXPECT_FALSE(isDodged(there)) << "whoever is carried pushes nothing about";
}

/// It hangs there for the first seconds, when heroes shout.
TEST(BattleScene, ShoutsGoRoundWhatItTakesToWin) {
  Show show({.session = byHand(battleOfHeroes(), "TANK"),
             .options = {.conditions = {"Lose no more than one hero", "Win within 60 seconds", "Call nobody"}}});
  show.client.wait("panel1.card1").run(1);
  Node& root = show.client.client().stage().root();
  const Rect conditions = root.find("conditions")->worldBounds();
  auto& numbers = dynamic_cast<BattleNumbers&>(*root.find("ground.numbers"));
  numbers.showCry(numbers.fromWorld({conditions.center().x, conditions.y}), "Tickets ready!", 20);
  show.client.run(1);
  EXPECT_FALSE(numbers.children().back()->worldBounds().meets(conditions));
}

/// A list of names reads as one says it.
TEST(BattleScene, TellsWhoHasFoldedWhom) {
  TestClient client;
  auto& folded = client.client().get<LastBattle>().folded;
  const std::pair<std::vector<std::string>, const char*> lists[] = {
      {{"Ann"}, "Folded by Rux: your Ann."},
      {{"Ann", "Bob"}, "Folded by Rux: your Ann and Bob."},
      {{"Ann", "Bob", "Cy"}, "Folded by Rux: your Ann, Bob and Cy."}};
  for (const auto& [names, words] : lists) {
    folded = {{"Rux", names}};
    EXPECT_EQ(whoFolded(client.client()), words);
  }
  BattleSetup lost = battleOf(1, 0.1);
  lost.playerA.waves[0].formation[0].fighter.name = "H002_Name";
  lost.playerB.waves[0].formation[0].fighter.name = "H014_Name";
  for (int fight = 0; fight < 2; ++fight) {
    bool over = false;
    playBattle(client.client(), {.session = session(lost), .seen = [&](const BattleEnd&) { over = true; }});
    client.hand().waitFor([&] { return over; }, "the end", 60);
    EXPECT_EQ(whoFolded(client.client()), "Folded by Panko: your Brenic.") << "and nobody of an earlier fight";
  }
}

TEST(BattleScene, ShoutsGoRoundWhatIsAnnounced) {
  Show show({.session = byHand(battleOfHeroes(), "TANK")});
  show.client.wait("panel1.card1").run(3);
  Node& root = show.client.client().stage().root();
  dynamic_cast<BattleScreenEffectLayer&>(*root.find("effects")).announce("More of them are coming");
  const Vec2 there = root.find("effects.ribbon")->worldBounds().center();
  auto& numbers = dynamic_cast<BattleNumbers&>(*root.find("ground.numbers"));
  numbers.showCry(numbers.fromWorld(there), "Tickets ready!", 20);
  show.client.run(1);
  EXPECT_FALSE(numbers.children().back()->worldBounds().meets(root.find("effects.ribbon")->worldBounds()));
}

TEST(BattleScene, AnnouncesNothingToWhoListensOrSkips) {
  // A lost one, or applause would end all ribbons.
  Show show({.session = session(5), .options = {.skipButton = {}}});
  show.client.run(3);
  auto& screen = dynamic_cast<BattleScreenEffectLayer&>(*show.client.client().stage().root().find("effects"));
  screen.announce("Drums!");
  screen.announce("Trumpets!");
  auto& fight = dynamic_cast<BattleMainMediator&>(*show.client.client().scene().topView());
  fight.pause();
  EXPECT_FALSE(show.client.run(2).shows("Trumpets!"));
  fight.resume();
  screen.announce("Bells!");
  ASSERT_TRUE(show.client.run(0.5).shows("Bells!"));
  EXPECT_FALSE(show.client.tap("btn_skip").shows("Bells!"));
}

/// The rival's cards complete one recipe after another, and the next wave is announced in between.
TEST(BattleScene, WhoeverPlaysFastReadsWhatIsAnnouncedToo) {
  Show show({.session = session(battleInWaves()),
             .options = {.title = "Tonight: Ostrin", .conditions = {"Call nobody"}, .speed = 2, .autoPlay = true}});
  Client& client = show.client.client();
  std::set<std::string> newRecipes;
  const Connection listening =
      dynamic_cast<BattleMainMediator&>(*client.scene().topView())
          .told()
          .connect([&](const Timeline& line, const RecordedEvent& event) {
            const auto* card = event.as<record::Combo>();
            if (card && card->recipe > 0 && line.id == "player1")
              newRecipes.insert("New recipe! " +
                                client.world().strings().get("Battle_Recipe_" + std::to_string(card->recipe)));
          });
  struct Sign {
    std::string words;
    double seconds = 0;
  };
  std::map<std::string, Sign> signs{
      {"effects.ribbon", {}}, {"recipe_own", {}}, {"recipe_theirs", {}}, {"combo.count", {}}};
  std::set<std::string> read;
  const Node& total = dynamic_cast<BattleScreenEffectLayer&>(*client.stage().root().find("effects")).total();
  for (int frame = 0; frame < 9000 && !show.end; ++frame) {
    show.client.run(1 / 30.0);
    for (auto& [name, sign] : signs) {
      const std::string words = show.client.shows(name) ? show.client.text(name) : "";
      if (words != sign.words) {
        // A count grows with each card.
        if (!sign.words.empty() && (words.empty() || name != "combo.count")) EXPECT_GT(sign.seconds, 1) << sign.words;
        sign = {words};
        read.insert(words);
      }
      sign.seconds += 1 / 30.0;
    }
    // Where the goals roll up, both move.
    Node& root = client.stage().root();
    const Node *count = root.find("combo"), *recipe = root.find("recipe_theirs");
    if (count && recipe && count->visible() && count->scale().x == 1)
      EXPECT_LT(recipe->worldBounds().common(count->worldBounds()).width, 40);
    if (recipe && recipe->scale().x == 1 && total.visible())
      EXPECT_FALSE(total.children().front()->worldBounds().meets(recipe->children().front()->worldBounds()));
  }
  for (const char* words : {"Tonight: Ostrin", "Curtain up!", "More of them are coming"})
    EXPECT_TRUE(show.end && read.contains(words)) << words;
  EXPECT_FALSE(newRecipes.empty());
  for (const std::string& words : newRecipes)
    EXPECT_TRUE(std::ranges::any_of(read, [&](const std::string& sign) { return sign.ends_with(words); })) << words;
  EXPECT_GT(read.size(), 6u);
}

/// Who shouts may stand where somebody begins to speak.
TEST(BattleScene, ShoutsMakeRoomForWhatIsSaid) {
  TestClient client;
  auto& numbers = client.client().stage().root().make<BattleNumbers>();
  numbers.showCry({590, 190}, "Drinks for everybody!", 20);
  client.run(0.1);
  const Rect said{500, 200, 180, 60};
  numbers.giveWay(said);
  client.run(1);
  EXPECT_FALSE(numbers.children().front()->worldBounds().meets(said));
}

/// What comes with the last blow would lie under the applause, too.
TEST(BattleScene, ShoutsEndWithTheFight) {
  TestClient client;
  auto& numbers = client.client().stage().root().make<BattleNumbers>();
  for (const double before : {1.0, 0.0}) {
    numbers.showCry({590, 190}, "Drinks for everybody!", 20);
    client.run(before);
    numbers.endCries();
    client.run(1);
    EXPECT_TRUE(numbers.children().empty());
  }
}

/// Else a night's interval would fill the memory.
TEST(BattleScene, HushedNumbersForgetWhatStandsThere) {
  TestClient client;
  auto& numbers = client.client().stage().root().make<BattleNumbers>();
  const Rect said{500, 200, 180, 60};
  numbers.setVisible(false);
  numbers.keepOff(said);
  numbers.setVisible(true);
  numbers.showHurt("a1", {590, 190}, 1234, 1, 1);
  EXPECT_TRUE(numbers.children().front()->worldBounds().meets(said));
}

TEST(BattleScene, TellsWhoCallsIt) {
  std::vector<std::string> told;
  BattleScreen* screen = nullptr;
  BattlePlay play{.session = session(2)};
  play.opened = [&](BattleScreen& opened) { told.push_back("opened"), screen = &opened, opened.pause(); };
  play.ready = [&](BattleScreen&) { told.push_back("ready"); };
  play.decided = [&](BattleSession& decided) { told.push_back("decided " + decided.resultSummary()["reason"].text()); };
  Show show(std::move(play));
  show.client.run(5);
  EXPECT_EQ(told, std::vector<std::string>{"opened"}) << "a story holds the battle";
  EXPECT_EQ(show.model().time, 0);
  screen->resume();
  show.client.run(6);
  EXPECT_TRUE(screen->find("a1") && screen->find("a1", "unique"));
  EXPECT_FALSE(screen->find("z9") || screen->find("a1", "c99"));
  show.finish();
  EXPECT_EQ(told, (std::vector<std::string>{"opened", "ready", "decided WIPE_OUT"}));
}

}  // namespace
}  // namespace qel
