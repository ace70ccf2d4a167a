/*
 * Tests guides, which are coroutines that run beside a battle and can wait for time, events or
 * inputs, hold the battle and add fighters. Each test hands a script to a simulator or session,
 * then steps or runs the battle. Scripts report through variables captured by reference, which are
 * checked after the battle has moved on. These variables are declared before the simulator, so
 * that they outlive a script that is still suspended.
 */
#include <gtest/gtest.h>

#include "Teams.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/extensions/GuideBattleLogic.h"
#include "qel/battle/extensions/StageGuides.h"

namespace qel {
namespace {

/// What a guide has done in which frame of the battle, as "frame:what".
using Diary = std::vector<std::string>;
void note(Diary& diary, BattleContext& battle, const std::string& what) {
  diary.push_back(std::to_string(battle.recorder.currentFrame()) + ":" + what);
}

BattleSetup byHand() {
  BattleSetup setup = battleOf(3);
  setup.playerA.ai.enabled = false;
  return setup;
}

TEST(GuideThread, WakesInTheFirstFrameThatReachesItsMoment) {
  Diary diary;
  BattleSimulator battle(byHand(), {1, 2}, guidedBy([&](GuideThread& guide, BattleContext& fight) -> GuideScript {
                           note(diary, fight, "begins");
                           // Sleeps of zero or less must not cost a frame, so the next note still
                           // belongs to frame 0.
                           co_await guide.sleepForTime(0);
                           co_await guide.sleepForFrames(-1);
                           note(diary, fight, "still");
                           co_await guide.sleepForFrames(16.6);
                           note(diary, fight, "17 frames");
                           // A sleep counts from the moment of waking, not from the moment asked
                           // for. The guide asked for 16.6 frames and woke at 17, so 0.34 more
                           // leads to 17.34, within frame 17. Counted from 16.6 it would be 16.94,
                           // still in frame 16.
                           co_await guide.sleepForFrames(0.34);
                           note(diary, fight, "1 frame");
                           // At 30 frames per second 100 ms are exactly 3 frames, and rounding
                           // must not make them 4.
                           co_await guide.sleepForTime(100);
                           note(diary, fight, "3 frames");
                           co_await guide.sleepUntilEndOfFrame();
                           note(diary, fight, "same frame");
                           const auto late = guide.wakeupLaterInTime(1000), soon = guide.wakeupLaterInTime(50);
                           // Resumes with whichever wakeup comes first. 50 ms are 1.5 frames,
                           // which leads into frame 22, while 1000 ms would end after the 40 steps
                           // of this test.
                           const auto woken = co_await guide.suspend(late, soon);
                           note(diary, fight, woken == soon ? "the first of two" : "the wrong one");
                         }));
  for (int i = 0; i < 40; ++i) battle.step();
  // Frames count from 0, so the seventeenth has number 16.
  EXPECT_EQ(diary, (Diary{"0:begins", "0:still", "16:17 frames", "17:1 frame", "20:3 frames", "20:same frame",
                          "22:the first of two"}));
}

TEST(GuideThread, CanStopTheBattleAndTakeInputsFromIt) {
  Diary diary;
  BattleSimulator battle(
      byHand(), {1, 2}, guidedBy([&](GuideThread& guide, BattleContext& fight) -> GuideScript {
        co_await guide.waitBattleEvent(fight.events.goFighting);
        guide.inactivateBattle();
        const double before = fight.time();
        co_await guide.waitPlayerInput([](const BattleInput& input) { return input.player == "player1"; });
        // The battle's clock must stand still while the simulator is stepped. One frame of
        // tolerance is little compared with the 30 steps made in the meantime.
        note(diary, fight, fight.time() <= before + rules::kFrame ? "held" : "went on");
        guide.activateBattle();
        // There are no inputs to wait for, so this returns at once.
        co_await guide.processPlayerInput({});
        // A variable, because g++ 12 can't compile this call with the list in it.
        std::map<std::string, GuideThread::InputHandler> claims;
        claims["SwitchTarget"] = [](const BattleInput&) { return refused("Limited"); };
        co_await guide.processPlayerInput(claims);
        note(diary, fight, "claimed");
      }));
  const auto aim = [&](int cell) { return battle.input({.player = "player1", .op = "SwitchTarget", .cell = cell}); };
  while (!battle.battle().isFighting()) battle.step();
  for (int i = 0; i < 30; ++i) battle.step();
  EXPECT_STREQ(battle.isOperationEnabled("player1", "SwitchTarget").reason, "GuideHolds");
  EXPECT_TRUE(aim(2)) << "the guide has waited for this input, but the battle takes it";
  // Gives the guide a frame to go on and make its claim. The next input then gets the handler's
  // answer, and the one after it reaches the battle again, since the claim is used up.
  battle.step();
  EXPECT_STREQ(aim(2).reason, "Limited");
  EXPECT_TRUE(aim(2));
  // No step lies between the claimed input and this check, so the guide must have gone on inside
  // the call of input.
  ASSERT_EQ(diary.size(), 2u);
  EXPECT_NE(diary[0].find("held"), std::string::npos);
  const auto fromPlayer =
      std::ranges::count(battle.inputHistory(), "player1", [](const auto& one) { return one.input.player; });
  EXPECT_EQ(fromPlayer, 2) << "an input that the guide has taken isn't recorded";
}

TEST(GuideThread, HearsAnEventAsOftenAsItAskedFor) {
  for (const int repeats : {1, 2, 0}) {
    int heard = 0, all = 0;
    BattleSimulator battle(battleOf(3, 3), {1, 2},
                           guidedBy([&](GuideThread& guide, BattleContext& fight) -> GuideScript {
                             // The second subscription to the same event takes the place of this
                             // one. If both counted, this one, which has no limit because of its
                             // 0, would wake the guide at each combo, whatever repeats says.
                             const auto replaced = guide.wakeupOnBattleEvent(fight.events.comboEnded, {}, 0);
                             const auto ended = guide.wakeupOnBattleEvent(fight.events.comboEnded, {}, repeats);
                             for (;; ++heard) co_await guide.suspend(replaced, ended);
                           }));
    const Connection counting = battle.battle().events.comboEnded.connect([&](BattlePlayer&) { ++all; });
    battle.run();
    // With only two combos a limit of 2 would look the same as no limit.
    ASSERT_GT(all, 2);
    EXPECT_EQ(heard, repeats == 0 ? all : repeats);
  }
}

TEST(GuideThread, ActsBeforeListenersOfLargerPriority) {
  const struct {
    int priority;
    const char* order;
  } kCases[] = {{-1, "guide battle "}, {0, "battle guide "}, {1, "battle late guide "}};
  for (const auto& each : kCases) {
    std::string order;
    BattleSimulator battle(battleOf(2), {1, 2}, guidedBy([&](GuideThread& guide, BattleContext& fight) -> GuideScript {
                             const Connection earlier =
                                 fight.events.goFighting.connect([&order] { order += "battle "; });
                             co_await guide.waitBattleEvent(fight.events.goFighting, {}, each.priority);
                             order += "guide ";
                             // Keeps the script, and with it the local connection, alive until the
                             // event has reached its listeners. With priority -1 the guide wakes
                             // first, and ending here would disconnect the listener that still has
                             // to add its word.
                             co_await guide.sleepForFrames(1);
                           }));
    // Declared outside the condition so that it stays connected during run. It joins after the
    // guide has been given its priority, so only that priority can put the guide behind it.
    Connection later;
    if (each.priority > 0) later = battle.battle().events.goFighting.connect([&order] { order += "late "; });
    battle.run();
    EXPECT_EQ(order, each.order);
  }
}

TEST(GuideThread, AFightEndsThoughItsGuideFailsOrLeavesItPaused) {
  // Pauses the fight and waits for an input that doesn't come, because nobody plays here.
  const GuideProc forgets = [](GuideThread& guide, BattleContext&) -> GuideScript {
    guide.inactivateBattle();
    co_await guide.waitPlayerInput();
  };
  const GuideProc fails = [](GuideThread& guide, BattleContext& fight) -> GuideScript {
    co_await guide.waitBattleEvent(fight.events.goFighting);
    throw std::runtime_error("no such hero");
  };
  for (const GuideProc& proc : {forgets, fails}) {
    BattleSimulator battle(battleOf(2), {1, 2}, guidedBy(proc));
    EXPECT_NE(battle.run().result, kBattleDraw);
  }
}

TEST(StageGuide, FightersCanOnlyBeAddedOnFreeCells) {
  std::vector<std::string> answers;
  BattleSetup setup = byHand();
  setup.playerB.ai.enabled = false;
  BattleSimulator battle(setup, {1, 2}, guidedBy([&](GuideThread& guide, BattleContext& fight) -> GuideScript {
                           co_await guide.waitBattleEvent(fight.events.goFighting);
                           UnitData fighter = setup.playerB.waves.front().formation.front().fighter;
                           // The first three fighters stand on cells 1 to 3. After cells 4, 5 and
                           // 6 the team has six members, so the second try for cell 6 fails as
                           // Limited and not because the cell is taken.
                           for (const int cell : {1, 4, 5, 6, 6}) {
                             // Each fighter needs a moment to enter.
                             co_await guide.sleepForTime(1000);
                             fighter.id = "late" + std::to_string(answers.size());
                             const Outcome spawned = spawnUnit(fight, fight.player(kBattleSideB), cell, fighter);
                             answers.emplace_back(spawned ? "" : spawned.reason);
                           }
                         }));
  // These are 12 seconds: about 4 until the fight starts and 5 for the sleeps, with some to spare.
  for (int frame = 0; frame < 30 * 12; ++frame) battle.step();
  EXPECT_EQ(answers, (std::vector<std::string>{"CellNotAvailable", "", "", "", "Limited"}));
}

TEST(StageGuide, ShowsAWholeComboOfTheRivalFirst) {
  const Value point = Value::map({{"StageGuide", "StageGuideM01P03"}});
  BattleSetup setup = battleOf(3, 4);
  setup.playerA.ai.enabled = false;
  BattleSession session(setup, {3, 4}, BattleSession::Sends::Inputs, stageGuide(point));
  int ends = 0;
  const Connection counting = session.simulator().battle().events.comboEnded.connect([&](BattlePlayer& player) {
    // Keeps the frame of side B's first combo only; 0 means that none has ended yet.
    if (player.side() == kBattleSideB && ends == 0) ends = session.simulator().frame();
  });
  session.simulator().run();
  const Timeline* line = session.records().find(kBRGuideLine);
  ASSERT_TRUE(line);
  std::vector<std::string> recorded;
  std::vector<int> frames;
  for (const RecordedEvent& event : line->events) {
    recorded.push_back(event.name() == "StartGuide" ? event.data()["fileName"].text()
                       : event.data().boolean()     ? "hands on"
                                                    : "hands off");
    frames.push_back(event.frame());
  }
  EXPECT_EQ(recorded, (std::vector<std::string>{"hands off", "guide_click_point3_1", "guide_click_point3_2", "hands on",
                                                "guide_click_point3_3", "guide_click_point3_4"}));
  ASSERT_EQ(frames.size(), 6u);
  // 1770 ms are 53.1 frames, and the guide wakes in the first frame that reaches its moment, hence
  // 54.
  EXPECT_EQ(frames[2] - frames[1], 54) << "1770 ms";
  EXPECT_EQ(frames[4] - ends, 30);
  EXPECT_EQ(frames[3], frames[4]) << "the player can't begin a combo while the text is shown";
  // The server computes the battle again, with the same guide.
  const auto again = verifyBattle(setup, {3, 4}, session.resultSummary(), stageGuide(point));
  EXPECT_EQ(again->result()->result, session.simulator().result()->result);
}

}  // namespace
}  // namespace qel
