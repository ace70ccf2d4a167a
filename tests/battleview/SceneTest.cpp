/*
 * Plays whole battles on a simulated screen and compares what it shows with what the battle's
 * model says. Some tests run a live session, others restore a hand-written record in which events
 * stand on chosen frames, so that a rare order of events can be reached exactly. The client lets
 * time pass and taps, playTo goes to a frame, and finish goes on to the end. Texts and nodes are
 * then looked up on the stage, states in show.model(), and the outcome in show.end, which is there
 * only after the end.
 */
#include <gtest/gtest.h>

#include <map>
#include <utility>

#include "battleview/BattleOnScreen.h"
#include "common/Json.h"
#include "common/Log.h"
#include "engine/Figure.h"
#include "engine/Stage.h"
#include "qel/base/Events.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/extensions/PrologueBattle.h"

namespace qel {
namespace {

TEST(BattleScene, SlowFramesAndSkippingChangeNoResult) {
  // Both sessions are made from the same argument, so any difference must come from the speed and
  // the length of the frames.
  BattleOnScreen even({.session = session(4)}), uneven({.session = session(4), .options = {.speed = 3}});
  even.finish();
  uneven.finish(0.21f);
  EXPECT_EQ(uneven.standing(), even.standing());
  EXPECT_EQ(uneven.end->winner, even.end->winner);
  // Two empty texts would be equal as well, so this makes sure that the comparison above has
  // compared something.
  EXPECT_NE(even.standing(), "");

  BattleOnScreen skipped({.session = session(4), .options = {.skipButton = {}}});
  skipped.client.run(3).tap("btn_skip");
  // Compared right after the tap, before finish: skipping must compute the rest of the fight at
  // once and with the same result.
  EXPECT_EQ(skipped.standing(), even.standing());
  skipped.finish();
  EXPECT_EQ(skipped.end->winner, even.end->winner);
}

TEST(BattleScene, PausesWhileThePlayerUsesAnotherApp) {
  BattleOnScreen byThumb({.session = byHand(battleOfHeroes(), "1")});
  byThumb.client.run(1);
  byThumb.client.client().world().dispatch(EVT_RESIGN_ACTIVE);
  byThumb.client.run(1);
  // The second event arrives while the pause view is already open. If it opened another one, a
  // single "Go on" would not lead back to the battle.
  byThumb.client.client().world().dispatch(EVT_RESIGN_ACTIVE);
  byThumb.client.wait("battlePauseView").run(1).tap("Go on").run(1);
  EXPECT_EQ(byThumb.client.viewName(), "battlePlayer");

  // With autoPlay nobody has to react, so the same event must not open the pause view.
  BattleOnScreen alone({.session = byHand(battleOfHeroes(), "1"), .options = {.autoPlay = true}});
  alone.client.run(1);
  alone.client.client().world().dispatch(EVT_RESIGN_ACTIVE);
  EXPECT_EQ(alone.client.run(1).viewName(), "battlePlayer") << "the computer plays on";
}

/// New cards ignore taps until they can have been seen. They must not swallow the Back key, too.
TEST(BattleScene, PausesWithEscapeAtAnyMoment) {
  // Fourteen moments from 1 to 4.9 seconds, each in a fresh battle, cover the time in which the
  // first cards come in.
  for (double moment = 1; moment < 5; moment += 0.3) {
    BattleOnScreen show({.session = byHand(battleOfHeroes(), "1")});
    show.client.run(moment).client().stage().key(Key::Back);
    EXPECT_EQ(show.client.run(0.5).viewName(), "battlePauseView") << moment;
  }
}

TEST(BattleScene, ARecordFromAFileEndsLikeTheFight) {
  BattleOnScreen fought({.session = session(7)});
  fought.finish();
  const auto records = std::make_shared<BattleRecorder>();
  // The second session of the same kind is fought without a screen. Its records then pass through
  // text and back, as they would through a file, so anything that writing or parsing loses would
  // show in the final standing.
  const auto whole = session(7);
  whole->simulator().run();
  ASSERT_TRUE(records->restoreRecords(parseJson(writeJson(whole->records().dumpRecords())).value));
  BattleOnScreen watched({.records = records});
  // There is nothing to decide in a record, so the switch for automatic play is missing.
  EXPECT_FALSE(watched.client.shows("btn_auto"));
  watched.finish();
  EXPECT_EQ(watched.standing(), fought.standing());
  EXPECT_EQ(watched.end->won, fought.end->won);
}

/// More than three flashes a second can make people ill. In the first battle five hits come at once, ten times.
TEST(BattleScene, FightersFlashAtMostTwiceASecond) {
  BattleOnScreen show({.records = std::make_shared<const BattleRecorder>(prologueBattle()), .player = "player1"});
  struct Shine {
    // How much light a fighter's figure has in this frame, from 0.
    float light = 0;
    // The second in which the last flash began.
    double since = -1;
  };
  std::map<std::string, Shine> all;
  int flashes = 0;
  // Goes frame by frame at 30 a second, as a flash could begin and end unseen between longer
  // steps. The 60 seconds keep the loop from running for ever.
  for (double now = 0; !show.end && now < 60; now += 1 / 30.0) {
    show.client.run(1 / 30.0);
    for (const BattleRoleModel& role : show.model().roles()) {
      const Node* body = show.client.client().stage().root().find("ground.fighters." + role.id);
      if (!body) continue;
      float light = 0;
      // The brightest part counts for the whole figure, whichever part it is that shines.
      for (const auto& part : body->children()) light = std::max(light, part->colorTransform().offsets.z);
      Shine& shine = all[role.id];
      // A rise by more than 0.01 from one frame to the next begins a flash. A rise spread over two
      // frames would thus count as two flashes only 1/30 of a second apart and fail.
      if (light > shine.light + 0.01f) {
        ++flashes;
        // The exchange stores the new moment and returns the previous one. For the first flash
        // that is -1, so the gap is at least a whole second and passes.
        EXPECT_GT(now - std::exchange(shine.since, now), 0.4) << role.id << " at " << now;
      }
      // Kept also when the light falls, so that the next rise is measured from the darker state.
      shine.light = light;
    }
  }
  // Fighters that are not found are passed over above, so without this check the test would pass
  // even if no flash had been seen.
  EXPECT_GT(flashes, 10);
}

TEST(BattleScene, ARecordWithUnknownAndWrongDataPlaysToItsEnd) {
  // Mixes unknown events, skills, models and effects with impossible numbers, such as a lane of
  // 1e300, a negative duration and no health at all. There are also references to fighters that
  // never entered, and a timeline for one of them. None of it may stop the playback before the
  // Finish in frame 60, whose result 1 makes the viewer the winner.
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
  // Keeps warnings and worse, and drops the lower levels.
  Log::setSink([&](LogLevel level, std::string_view, std::string_view line) {
    if (level >= LogLevel::Warn) log.emplace_back(line);
  });
  const auto records = std::make_shared<BattleRecorder>();
  ASSERT_TRUE(records->restoreRecords(parseJson(kStrange).value));
  BattleOnScreen show({.records = records});
  show.finish();
  // The sink writes into the local log, so it must be gone before this function returns.
  Log::setSink({});
  EXPECT_TRUE(show.end->won);
  // The unknown event occurs in frames 1 and 2 but is reported once, so a long record cannot flood
  // the log.
  EXPECT_EQ(std::ranges::count_if(log, [](const std::string& line) { return line.find("Fireworks") != line.npos; }), 1);
}

TEST(BattleScene, AFleeingEnemyEndsAWaveToo) {
  // The only enemy speaks and flees in the same frame, 60, and the next wave comes in 90. The
  // first sentence must still be readable. The second is delayed by 1500, and by then its speaker
  // is gone, so it must never appear.
  BattleOnScreen show({.records = recordOf(R"({"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "hp": 9, "hpMax": 9, "pos": {"side": 1, "rank": 1, "lane": 1}}]]},
      {"id": "v", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "v", "owner": "q", "hp": 9, "hpMax": 9, "pos": {"side": -1, "rank": 1, "lane": 1}}],
        [60, "Speak", {"stmts": [{"text": "Just me?", "dur": 900}]}],
        [60, "Speak", {"stmts": [{"text": "En garde!"}], "delay": 1500}], [60, "Flee"]]},
      {"id": "q", "type": "BattlePlayer", "events": [[0, "NewPlayer", {"id": "q", "side": -1}], [90, "WaveComing"]]})")});
  show.client.hand().wait("The last of them has run off.", 5);
  EXPECT_TRUE(show.client.run(0.1).shows("Just me?")) << "it says why";
  EXPECT_FALSE(show.client.run(4).shows("Just me?")) << "somebody else stands there now";
  EXPECT_FALSE(show.client.shows("En garde!"));
}

/// A combo that plays exactly the costs of the battle's chain fulfils it. Its line among the conditions then says so.
TEST(BattleScene, AChainOfCostsIsMarkedAsDoneOncePlayed) {
  auto records = std::make_shared<BattleRecorder>();
  // The first combo plays 1 and 3, the second 1 and 2. The points belong to the single card: read
  // as a running total, 1 and 3 would stand for the costs 1 and 2, and the wrong combo would
  // fulfil the chain.
  ASSERT_TRUE(records->restoreRecords(parseJson(R"({"frames": 300, "timelines": [
    {"id": "$MAIN", "events": [[0, "Start"], [1, "GoFighting"]]},
    {"id": "p", "type": "BattlePlayer", "events": [[0, "NewPlayer", {"id": "p", "side": 1}],
        [30, "BeginCombo"], [30, "Combo", {"points": 1}], [35, "Combo", {"points": 3}], [40, "EndCombo"],
        [60, "BeginCombo"], [60, "Combo", {"points": 1}], [65, "Combo", {"points": 2}], [90, "EndCombo"]]}]})")
                                          .value));
  BattleOnScreen show(
      {.records = records, .options = {.chain = {.costs = {1, 2}, .wanted = "Play 1 2", .done = "Well done"}}});
  // By frame 80 both cards of the second combo lie on the table, but it ends only in 90. A third
  // card could still spoil it, so the line must not change yet.
  show.playTo(80);
  EXPECT_TRUE(show.client.shows("Play 1 2"));
  EXPECT_FALSE(show.client.shows("Well done"));
  show.playTo(95);
  EXPECT_FALSE(show.client.shows("Play 1 2"));
  EXPECT_TRUE(show.client.shows("Well done"));
}

/// A player who has fallen behind in a live battle sees its latest state, and the battle goes on.
TEST(BattleScene, AFighterThatIsRevivedIsShownAfterCatchingUp) {
  const auto records = recordOf(R"({"id": "u", "type": "BattleFighter", "events": [
      [0, "SpawnUnit", {"id": "u", "owner": "p", "hp": 9, "hpMax": 9, "pos": {"side": 1, "rank": 1, "lane": 1}}],
      [9, "Reviving"], [12, "Revived", {"hp": 5, "hpMax": 9}]]},
    {"id": "v", "type": "BattleFighter", "events": [[0, "SpawnUnit", {"id": "v", "owner": "p"}], [9, "Die"]]})");
  BattleInterpreter interpreter(*records);
  // Stops between frame 9, in which one fighter starts to revive and the other dies, and frame 12,
  // in which the first one gets up.
  interpreter.goTo(10);
  TestClient client;
  auto& ground = client.client().stage().root().make<BattleGroundLayer>(
      "M01", GroundMapper(), std::make_shared<Tempo>(), client.client().world().config());
  // Builds the figures from the state of the model, without the events that led to it. A fighter
  // who will get up needs a figure lying there, or the Revived event would have nobody to raise.
  // For one who is dead for good none is made.
  ground.restore(interpreter.model());
  ASSERT_TRUE(ground.role("u"));
  EXPECT_EQ(ground.role("u")->figure().animation(), "down");
  EXPECT_FALSE(ground.role("v")) << "this one doesn't";
}

/// A fighter can fall in the middle of its own skill, for example by burning.
TEST(BattleScene, AFighterThatFallsDuringItsSkillLiesUntilItIsRevived) {
  // The skill is given a duration of 3000, but its fighter takes deadly damage in frame 90. The
  // abort comes in that same frame, and the reviving begins in the next. What the skill still had
  // planned must not set the fallen figure on its feet again.
  BattleOnScreen show({.records = recordOf(R"({"id": "u", "type": "BattleFighter", "events": [
      [0, "SpawnUnit", {"id": "u", "owner": "p", "hp": 9, "hpMax": 9, "pos": {"side": 1, "rank": 1, "lane": 1}}],
      [60, "BeginSkill", {"act": 1}],
      [60, "Perform", {"act": 1, "anim": {"name": "skill1", "dur": 3000, "move": {"dst": {"side": -1, "rank": 1, "lane": 1}, "dur": 300}}}],
      [90, "Hurt", {"raw": 9, "eft": 9, "val": 0, "deadly": true, "kind": "BURNING"}],
      [90, "EndSkill", {"act": 1, "reason": "abort"}], [91, "Reviving"], [150, "Revived", {"hp": 5, "hpMax": 9}]]})")});
  const auto movement = [&] {
    auto& battle = dynamic_cast<BattleMainMediator&>(*show.client.client().scene().topView());
    return dynamic_cast<Figure&>(*battle.find("u", "")).animation();
  };
  // Well after the fall and before the Revived event in frame 150, so only lying down is right.
  show.playTo(130);
  EXPECT_EQ(movement(), "down");
  // Two frames after the Revived event the figure is still busy getting up, which shows that it
  // had really been lying.
  show.playTo(152);
  EXPECT_EQ(movement(), "getup");
}

TEST(BattleScene, ARecordWithoutAResultEnds) {
  const auto records = std::make_shared<BattleRecorder>();
  // Two billion frames, an event with a negative frame and no Finish event. Going through it frame
  // by frame would take far too long, so skipping has to jump. Without a result nobody has won.
  ASSERT_TRUE(records->restoreRecords(parseJson(R"({"frames": 2000000000, "timelines": [
    {"id": "$MAIN", "events": [[0, "Start"], [-5, "GoFighting"], [1999999999, "Ready"]]},
    {"id": "p", "type": "BattlePlayer", "events": [[0, "NewPlayer", {"id": "p", "side": 1}]]}]})")
                                          .value));
  BattleOnScreen show({.records = records});
  show.client.run(1).tap("btn_skip");
  show.finish();
  EXPECT_FALSE(show.end->won);
}

/// Without an explanation nobody would expect another turn with so little energy.
TEST(BattleScene, ATextSaysThatTheTurnComesBackBecauseTheRivalsAreDazed) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.energy.base = 1000;
  // Kept in a variable, because the test needs the simulator again after the screen has taken the
  // session.
  const auto session = byHand(setup, "TANK");
  BattleOnScreen show({.session = session});
  show.client.wait("panel1.card1");
  BattleContext& battle = session->simulator().battle();
  // Writes the buff into the battle's records for the whole enemy team, so the rival cannot take
  // his turn and it falls back to the player.
  for (const char* foe : {"b1", "b2", "b3", "b4", "b5", "b6"})
    battle.record(*battle.findUnit(foe), record::AddBuff{.id = "daze", .disp = {"Daze"}, .eft = {{"kBEDazed"}}});
  // Asks the same question as the interface, whether the energy is enough for some card. The
  // energy starts low, so this takes a while.
  const auto opens = [&] { return hasCardToPlay(show.model(), *show.model().player("player1")); };
  show.client.hand().waitFor(opens, "light for one card", 20);
  show.client.tap("panel1.card1").hand().wait("None of them can play a card now, so it is your turn.", 30);
}

/// Whether the rival begins depends on the new wave's energy, which is known only when it stands on the field.
TEST(BattleScene, ANewWaveWithEnergyHasTheNextTurn) {
  for (const bool begins : {true, false}) {
    BattleSetup setup = battleOfHeroes();
    setup.breakingEnabled = setup.playerA.ai.enabled = false;
    // The first wave is a single fighter so weak that one card ends it, which brings the second
    // wave in the middle of the player's turn.
    setup.playerB.waves = {wave("b", 1, 0.01), wave("c", 6)};
    setup.playerB.energy.base = begins ? setup.playerB.energy.capacity : 0;
    // Without growth the energy stays at the chosen value, full or 0, until the second wave
    // stands. That alone decides who begins.
    setup.playerB.energy.speedRate = 0;
    BattleOnScreen show({.session = session(setup)});
    show.client.wait("panel1.card1").run(1).tap("panel1.card1").hand().wait("More of them are coming", 8);
    // Between the two waves neither text may appear, as an announcement now might have to be taken
    // back.
    EXPECT_FALSE(show.client.shows("turn")) << "nobody's, until they stand";
    EXPECT_FALSE(show.client.shows("begin")) << "nobody knows yet";
    show.client.hand().wait(begins ? "Their turn, then yours" : "Your turn", 3);
    show.client.run(0.1);
    // Exactly one of the two reasons fits, so the wrong one must also be missing.
    EXPECT_EQ(show.client.shows("nobody left to hit, so they play now."), begins);
    EXPECT_EQ(show.client.shows("so it is your turn."), !begins);
    show.client.savePictureIfWanted(begins ? "wave-begins.png" : "wave-saves.png");
  }
}

/// The last fighter of a wave may flee, or fall by the damage that its target reflects.
TEST(BattleScene, AWaveThatEndsInItsOwnTurnEndsThatTurn) {
  // The combo ends in frame 30 and the next wave comes in 40. Both pieces of news have to stand in
  // one text, or the second would push the first away before it is read.
  BattleOnScreen show({.records = recordOf(R"({"id": "q", "type": "BattlePlayer", "events": [
        [0, "NewPlayer", {"id": "q", "side": -1, "waves": 2}], [1, "WaveComing"], [20, "BeginCombo"],
        [30, "EndCombo", {"count": 1}], [40, "WaveComing"]]})")});
  show.client.hand().wait("More of them are coming. Their turn is over.", 5);
}

TEST(BattleScene, TheTurnIsThePlayersUntilTheRivalBegins) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.ai.enabled = setup.breakingEnabled = false;
  setup.playerA.waves[0].formation[0].fighter.rp = 1000;
  BattleOnScreen show({.session = session(setup)});
  show.client.wait("panel1.card1").run(3).tap("panel1.unique").run(2);
  // The Showpiece is promised but held back, since no card can follow it and the player still has
  // cards to play.
  EXPECT_TRUE(show.client.shows("Your cards first, then "));
  show.client.tap("turn.btn_done");
  // Nobody has a combo for a moment after the Showpiece, and this gap still belongs to the player.
  // The text is checked 30 times a second, so even a short flicker would be noticed. The second
  // check ends the loop if the battle is over before the rival begins.
  while (!show.model().comboPlayer() || show.model().comboPlayer()->id == "player1") {
    ASSERT_TRUE(show.client.shows("Your turn"));
    ASSERT_FALSE(show.model().end.result) << "the rival never began";
    show.client.run(1 / 30.0);
  }
  // Gives the interface a moment to follow the model, which has changed in the last frame.
  show.client.run(0.1);
  EXPECT_TRUE(show.client.shows("Their turn, then yours"));
  EXPECT_TRUE(show.client.shows("No card can follow a Showpiece, so they play now."));
}

/// When the time is up, the running combo still ends, and then the battle.
TEST(BattleScene, TheLastTurnIsAnnounced) {
  for (const bool isOwn : {true, false}) {
    BattleSetup setup = battleOfHeroes();
    setup.playerA.ai.enabled = setup.breakingEnabled = false;
    // Without energy the rival cannot take the turn before the time is up. With full energy he
    // begins as soon as the player passes.
    setup.playerB.energy.base = isOwn ? 0 : setup.playerB.energy.capacity;
    setup.timeLimit = 3000;
    BattleOnScreen show({.session = session(setup)});
    // A card opens the player's own combo, while the other button leaves the stage to the rival.
    show.client.wait("panel1.card1").run(1).tap(isOwn ? "panel1.card1" : "turn.btn_done");
    show.client.hand().wait(isOwn ? "Your turn" : "Their turn, then yours", 5);
    show.client.hand().wait("0:00", 30);
    EXPECT_EQ(show.client.text("turn.round"), isOwn ? "Last turn" : "Their last turn");
    // At 0:00 the own combo is still open and waits for the player to end it. The rival's ends by
    // itself.
    if (isOwn) show.client.wait("turn.btn_done");
    show.client.savePictureIfWanted(isOwn ? "last-own.png" : "last-theirs.png");
    if (isOwn) show.client.tap("turn.btn_done");
    show.finish();
    EXPECT_EQ(show.end->reason, "TIME_OUT");
  }
}

/// Battles wait for a player who reads, except live ones against real players.
TEST(BattleScene, ABattleWaitsForThePlayerUnlessItIsLive) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.ai.enabled = false;
  // A plain BattleDirector does not wait for anybody. After 60 idle seconds a combo has already
  // been played, and the button for ending the own turn is gone.
  BattleOnScreen live({.session = session(setup), .director = [](BattleSession& session) {
                         return std::make_unique<BattleDirector>(session.simulator());
                       }});
  EXPECT_FALSE(live.client.wait("panel1.card1").run(60).shows("turn.btn_done"));
  EXPECT_FALSE(live.model().lastCombo.empty());
  for (const bool breaking : {false, true}) {
    setup.breakingEnabled = breaking;
    BattleOnScreen show({.session = session(setup)});
    const auto own = [&]() -> const BattlePlayerModel& { return *show.model().player("player1"); };
    show.client.wait("panel1.card1").run(60);
    // The same 60 seconds with the usual director: no combo has ended, because the battle stands
    // still until the player acts.
    EXPECT_TRUE(show.model().lastCombo.empty());
    show.client.tap("panel1.card1").run(60);
    // Still the same combo after another minute, so the time limit of a combo does not run out
    // while the player is thinking.
    EXPECT_EQ(own().combo.count, 1);
    const double time = show.model().time;
    // The two names alternate so that each tap meets somebody who is not the target yet. A second
    // tap on the same enemy would play a card, as the end of this test shows.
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
    // With breaking the player may step into the rival's turn, so the battle stops there once more
    // and needs another tap to go on.
    if (breaking) show.client.hand().wait("Their turn waits for you", 20), show.client.tap("turn.btn_done");
    show.client.hand().wait("Your turn", 30);
    EXPECT_EQ(show.model().lastCombo, "player2");
    EXPECT_TRUE(show.client.run(0.1).shows("so it is your turn.")) << "it says why";
    EXPECT_TRUE(show.client.run(60).shows("turn.btn_done")) << "who wants to save light leaves it to them again";
    // A tap on the enemy who is the target already plays a card.
    show.client.hand().tap(
        show.client.client().stage().root().find("ground.fighters." + own().target)->toWorld({0, 60}));
    // The played card has made the explanation pointless, so it must be gone by now.
    show.client.run(0.5);
    EXPECT_FALSE(show.client.shows("so it is your turn."));
  }
}

/// Resting a finger shows texts also while a lesson blocks the cards.
TEST(BattleScene, ARestingFingerExplainsInTheRivalsTurnToo) {
  for (const bool isTied : {false, true}) {
    BattleSetup setup = battleOfHeroes();
    setup.playerA.ai.enabled = setup.breakingEnabled = false;
    BattleScreen* screen = nullptr;
    BattleOnScreen show({.session = session(setup), .opened = [&](BattleScreen& opened) { screen = &opened; }});
    // Refers to the live model, so the condition below sees the combo begin without fetching the
    // player anew.
    const BattlePlayerModel& theirs = *show.model().player("player2");
    show.client.wait("turn.btn_done").tap("turn.btn_done");
    show.client.hand().waitFor([&] { return theirs.combo.running; }, "their scene", 60);
    screen->setTouchEnabled(!isTied);
    Stage& stage = show.client.client().stage();
    // A card, a Showpiece and one of the player's own fighters. The first letter tells them apart:
    // fighters are touched 60 above their feet, the others in the middle.
    for (const char* thing : {"op.panel1.card1", "op.panel1.unique", "ground.fighters.a5"}) {
      Node& node = *stage.root().find(thing);
      const Vec2 at = thing[0] == 'g' ? node.toWorld({0, 60}) : node.worldBounds().center();
      // The touch is not ended until the text has been checked, which makes it a resting finger
      // and not a tap.
      stage.touch({.phase = Touch::Phase::Began, .at = at});
      show.client.run(0.6);
      // Taken only after 0.6 seconds, when the finger has rested long enough to stop the battle.
      // From here the time must not move until the finger is lifted.
      const double time = show.model().time;
      EXPECT_TRUE(show.client.run(2).shows(thing[0] == 'g' ? "health" : "desc")) << thing;
      EXPECT_EQ(show.model().time, time) << "everybody waits";
      stage.touch({.phase = Touch::Phase::Ended, .at = at});
      show.client.run(0.2);
      EXPECT_GT(show.model().time, time);
    }
    show.client.hand().tap(stage.root().find("op.panel1.card1")->worldBounds().center());
    // A short tap gets a reason instead of a card, and a lesson has a different one than the
    // rival's turn.
    EXPECT_TRUE(show.client.run(0.1).shows(isTied ? "Not yet" : "It is their turn"));
    const BattlePlayerModel& own = *show.model().player("player1");
    // If b5 were the target already, the last check could not tell whether the tap had aimed.
    ASSERT_NE(own.target, "b5");
    show.client.hand().tap(stage.root().find("ground.fighters.b5")->toWorld({0, 60}));
    show.client.run(0.1);
    EXPECT_EQ(own.target == "b5", !isTied) << "nor does a tied hand aim";
  }
}

/// The player may end his turn also after he has played a card. In the next round the battle waits for him again.
TEST(BattleScene, DoneEndsThePlayersTurnInARound) {
  BattleSetup setup = battleOfHeroes();
  setup.mode = "TurnBased";
  setup.breakingEnabled = setup.playerA.ai.enabled = setup.playerB.ai.enabled = false;
  BattleOnScreen show({.session = session(setup)});
  // A second round shows that the waiting begins anew and was not used up by the first button.
  for (const int round : {1, 2}) {
    show.client.hand().waitFor([&] { return show.model().turn == "player1"; }, "the own turn", 60);
    // A minute passes after the card, and the turn is still the player's.
    show.client.run(2).tap("panel1.card1").run(60);
    EXPECT_EQ(show.model().turn, "player1") << "round " << round;
    show.client.tap("turn.btn_done").hand().waitFor([&] { return show.model().turn == "player2"; }, "theirs", 60);
  }
}

TEST(BattleScene, TimeGoesFasterWhenTheRivalHasNothingLeftToPlay) {
  BattleSetup setup = battleOfHeroes();
  setup.breakingEnabled = setup.playerA.ai.enabled = false;
  setup.comboTimeout = 9000;
  // The rival has more energy than he spends.
  setup.playerB.energy.base = setup.playerB.energy.capacity;
  // Only ordinary skills are allowed, so he stops although energy is left. The screen must notice
  // this by itself and cannot go by the energy.
  setup.playerB.ai.rules[0].actions = {"SKILL_NORMAL"};
  BattleOnScreen show({.session = session(setup)});
  const auto strikes = [&] { return std::ranges::any_of(show.model().roles(), &BattleRoleModel::runningSkills); };
  show.client.wait("turn.btn_done").tap("turn.btn_done");
  // His third card is the last one, and from here the battle only waits for the combo's time to
  // run out.
  show.client.hand().waitFor([&] { return show.model().player("player2")->combo.count == 3; }, "their scene", 60);
  show.client.hand().waitFor([&] { return !strikes(); }, "their last blow");
  const double since = show.model().time;
  // The scene has to end within 2 seconds on the screen, while more than 4000 pass in the battle.
  // It is thus shown at over twice the usual speed.
  show.client.hand().waitFor([&] { return !show.model().comboPlayer(); }, "the end of their scene", 2);
  EXPECT_GT(show.model().time - since, 4000) << "the battle itself knows nothing of it";
}

/// An event may end the battle while it is being shown. It must not be shown a second time.
TEST(BattleScene, AnEventAtWhichThePlayerLeavesIsShownOnce) {
  BattleScreen* screen = nullptr;
  Connection listening;
  BattlePlay play{.session = byHand(battleOfHeroes(), "TANK")};
  play.opened = [&](BattleScreen& opened) {
    screen = &opened;
    // Leaves from inside the call that reports the event, so the battle ends before that event has
    // been dealt with to its end.
    listening = opened.told().connect([&](const Timeline&, const RecordedEvent& event) {
      if (event.name() == record::WaveComing::kName) screen->leave();
    });
  };
  BattleOnScreen show(std::move(play));
  show.client.run(0.5);
  // A second showing of the event would have counted a second wave.
  EXPECT_EQ(show.model().player("player1")->wave, 1);
  EXPECT_EQ(show.model().end.reason, "PLAYER_LEFT");
}

TEST(BattleScene, InARecordNobodyCanBeCalledAndNamesStayAsTheyAre) {
  BattleSetup setup = battleOfHeroes();
  // One fighter fewer leaves a place free, so a call for a waiting hero would have somewhere to
  // put him.
  setup.playerA.waves[0].formation.pop_back();
  setup.playerB.id = "1_7";
  // Looks like the key of a text. In a record it is a player's name and must appear with its sign,
  // not translated.
  setup.playerB.prof = Value::map({{"name", "#Battle_Won"}});
  const auto fought = byHand(setup, "DPS");
  // Stops in the middle of the fight, so that heroes are still waiting in the row when the record
  // is shown.
  for (int frame = 0; frame < 300; ++frame) fought->simulator().step();
  const auto records = std::make_shared<BattleRecorder>();
  ASSERT_TRUE(records->restoreRecords(fought->records().dumpRecords()));
  BattleOnScreen show({.records = records});
  show.client.wait("Tonight: #Battle_Won").wait("hero1").run(1);
  Node& root = show.client.client().stage().root();
  show.client.hand().tap(root.find("hero1")->worldBounds().center());
  show.client.run(0.2);
  // In a live battle such a tap might call the hero. Here no figure may be added for him.
  EXPECT_FALSE(root.find("ground.fighters.H026 6")) << "a grey figure among fighters";
}

/// The middle is between the sides, not in a team's own front row, for viewers of both sides.
TEST(BattleScene, PlacesInTheMiddleLieBetweenTheSides) {
  for (const int capacity : {kBFCapacity6, kBFCapacity9})
    for (const int viewer : {kBattleSideA, kBattleSideB}) {
      const GroundMapper mapper(capacity, viewer);
      // The ground is mirrored for viewers of side B. Multiplying by the viewer's side, 1 or -1,
      // undoes this, so one set of checks fits both.
      const auto towardsB = [&](const BattlePosition& at) { return mapper.place(at).x * static_cast<float>(viewer); };
      EXPECT_EQ(towardsB({0, 0, 2}), 0);
      EXPECT_GT(towardsB({0, -1, 2}), 0) << "a step towards the rivals of side A";
      // One step from the middle has to stay short of the front row, or a fighter sent there would
      // stand among the enemies.
      EXPECT_LT(towardsB({0, -1, 2}), towardsB(BattlePosition::ofCell(kBattleSideB, 2)));
      EXPECT_EQ(towardsB({0, 1, 2}), -towardsB({0, -1, 2}));
    }
}

TEST(BattleScene, ScriptsMoveFighters) {
  const auto records = std::make_shared<BattleRecorder>();
  // Each command has a frame of its own, and the test stops shortly after some of them to look.
  // The list of effects in frame 122 also holds one for a fighter who doesn't exist and a bare
  // number, and both must be passed over.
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
  BattleOnScreen show({.records = records});
  const GroundMapper mapper;
  // Accepts a distance of less than 8, as figures need not stand on the exact point. A missing
  // figure counts as not there.
  const auto at = [&](Vec2 place) {
    Node* figure = show.client.client().stage().root().find("ground.fighters.u");
    return figure && (figure->position() - place).length() < 8;
  };
  show.playTo(70);
  EXPECT_TRUE(at(mapper.view(Vec2{0.3f, 0.5f})));
  int blows = 0;
  auto& figure = dynamic_cast<Figure&>(*show.client.client().stage().root().find("ground.fighters.u")->children()[0]);
  // Connected at frame 70, before the movement starts in 82, so that its three loops are counted
  // from the first blow.
  const Connection counted = figure.onCue([&](std::string_view) { ++blows; });
  show.playTo(90);
  EXPECT_TRUE(at(mapper.view(Vec2{0, 0.5f})));
  EXPECT_TRUE(show.client.client().stage().root().find("ground.fighters.u.seal"));
  show.playTo(140);
  EXPECT_EQ(blows, 3);
  // The negative number of the cell stands for side B, so -4 is its cell 4.
  EXPECT_TRUE(at(mapper.cell(kBattleSideB, 4)));
  EXPECT_FALSE(show.client.client().stage().root().find("ground.fighters.u.seal"));
  // The damage was 5, but the event also gives the health that remains, and the model takes that.
  EXPECT_EQ(show.model().role("u")->hp, 4);
  show.playTo(170);
  EXPECT_FALSE(show.client.client().stage().root().find("ground.fighters.u"));
}

TEST(BattleScene, AFrozenFighterStandsStill) {
  // The second Freeze begins in frame 90 and is never taken away, yet the fighter dies in 100. A
  // figure stopped by the buff could not play its fall.
  BattleOnScreen show({.records = recordOf(R"(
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

TEST(BattleScene, CallsBackWhenOpenedReadyAndDecided) {
  std::vector<std::string> told;
  BattleScreen* screen = nullptr;
  BattlePlay play{.session = session(2)};
  // Pausing inside the first callback must hold the battle before it has moved at all.
  play.opened = [&](BattleScreen& opened) { told.push_back("opened"), screen = &opened, opened.pause(); };
  play.ready = [&](BattleScreen&) { told.push_back("ready"); };
  play.decided = [&](BattleSession& decided) { told.push_back("decided " + decided.resultSummary()["reason"].text()); };
  BattleOnScreen show(std::move(play));
  show.client.run(5);
  // Five seconds later ready has not been called, so it belongs to the running battle and not to
  // the loading of the view.
  EXPECT_EQ(told, std::vector<std::string>{"opened"}) << "a story holds the battle";
  EXPECT_EQ(show.model().time, 0);
  screen->resume();
  show.client.run(6);
  // The second name picks a thing that belongs to the fighter. Unknown fighters and unknown things
  // give null, so a story can ask before it points at them.
  EXPECT_TRUE(screen->find("a1") && screen->find("a1", "unique"));
  EXPECT_FALSE(screen->find("z9") || screen->find("a1", "c99"));
  show.finish();
  // The full list also proves that none of the three was called twice.
  EXPECT_EQ(told, (std::vector<std::string>{"opened", "ready", "decided WIPE_OUT"}));
}

/// The two texts follow one another also at high speed.
TEST(BattleScene, TheTwoTextsBeforeTheFightFollowOneAnother) {
  BattleOnScreen show({.session = session(4), .options = {.speed = 3}});
  // The second wait returns as soon as its text appears, which is the moment when both could be
  // seen together.
  show.client.wait("Places, everybody").wait("Curtain up!");
  EXPECT_FALSE(show.client.shows("Places, everybody")) << "nobody reads two at once";
}

}  // namespace
}  // namespace qel
