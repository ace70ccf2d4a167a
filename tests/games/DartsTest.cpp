/*
 * Plays darts without a screen, first with simulated players and then throw by throw. The
 * simulated ones pass time in frames, look at the gaps between the darts and throw into one of the
 * widest; their median scores must fit the plan, and the quickest play must stay under the
 * server's limit. The exact tests start from oneRound, whose wheel is already running, and use
 * throwAt, which is right only for 0.1 turns per second. Time passes only through advance, so a
 * throw shows its result only after a further advance.
 */
#include "qel/gameplay/minigame/model/darts/DartsPlay.h"

#include <gtest/gtest.h>

#include <cmath>

#include "games/PlayerSkill.h"
#include "support/Tables.h"

namespace qel {
namespace {

DartsRules rules() { return readDartsRules(testConfig()); }

// The shorter way around the circle, from 0 to 180. For 350 and 10 the remainder of 340 is -20,
// which gives 20.
double apart(double one, double other) { return std::abs(std::remainder(one - other, 360.0)); }

/// Degrees between the nearest dart and the place that a dart thrown in `wait` seconds would hit.
double roomAfter(const DartsPlay& play, double wait) {
  // Speed is in turns per second, hence the 360. It is taken as constant until the dart lands, and
  // apart() takes care of places beyond a full turn.
  const double place = play.rotation() + play.speed() * 360 * (wait + DartsPlay::kFlightTime);
  double room = 90;
  for (const double dart : play.darts()) room = std::min(room, apart(dart, place));
  return room;
}

/// The most room around any place of the wheel, in degrees.
double mostRoom(const DartsPlay& play) {
  double most = 0;
  // With steps of 3 degrees the best place is at most 1.5 away, so the result is at most 1.5 too
  // small.
  for (int place = 0; place < 360; place += 3) {
    double room = 90;
    for (const double dart : play.darts()) room = std::min(room, apart(dart, place));
    most = std::max(most, room);
  }
  return most;
}

struct Played {
  double score = 0, seconds = 0;
  bool passed = false;
};
Played play(const PlayerSkill& skill, int seed) {
  static const DartsRules kRules = rules();
  DartsPlay darts(kRules, seed);
  SkillRandom random(skill, seed);
  double now = 0;
  const auto wait = [&](double seconds) {
    darts.advance(seconds);
    now += seconds;
  };
  while (!darts.isOver()) {
    if (darts.state() != DartsPlay::State::kRunning || darts.isFlying()) {
      wait(1.0 / 60);
      continue;
    }
    // The player decides a little before his finger moves. If the wheel turns back in between, he misses.
    if (roomAfter(darts, 0.1) < mostRoom(darts) - 1.6) {
      wait(1.0 / 60);
      continue;
    }
    // The 0.1 is the same as in roomAfter above, so a player with no error hits the place he
    // judged. A slip throws 0.3 seconds late; an error below -0.1 is cut to no wait, as time can't
    // run backwards.
    wait(std::max(0.1 + (random.slips() ? 0.3 : random.late()), 0.0));
    darts.throwDart();
  }
  return {static_cast<double>(darts.getScore()), now, darts.state() == DartsPlay::State::kPassed};
}

TEST(Darts, ClumsyFairAndGoodPlayersReachThePlannedScores) {
  const auto score = [](const PlayerSkill& skill) {
    return medianOf(150, [&](int seed) { return play(skill, seed).score; });
  };
  EXPECT_NEAR(score(kClumsy), 560, 160);
  EXPECT_NEAR(score(kFair), 920, 250);
  EXPECT_GE(score(kGood), 2000);
}

TEST(Darts, TheQuickestPlayStaysBelowTheScoreLimitOfTheServer) {
  const Value& most = testConfig().getDataByNameIdAndKey("Activity", "Act_Darts", "ActivityConfig")["MaxScore"];
  for (int seed = 1; seed <= 20; ++seed) {
    DartsPlay darts(rules(), seed);
    for (double now = 0; !darts.isOver(); now += 1.0 / 60) {
      // Throws as soon as a dart would fit with one degree to spare, without looking for a wider
      // gap.
      if (roomAfter(darts, 0) > DartsPlay::kDartsCollision + 1) darts.throwDart();
      darts.advance(1.0 / 60);
      ASSERT_LE(darts.getScore(), most["start"].number() + most["second"].number() * now) << "round " << darts.level();
    }
  }
}

/// A play of two equal rounds, with a wheel of constant speed.
DartsPlay oneRound(DartsStage stage) {
  stage.speedShift = {0, 0};
  // Without turning points of its own the stage gets zeros. There are two stages so that clearing
  // the first leads to another round.
  if (stage.revertPoint.empty()) stage.revertPoint = {0, 0, 0};
  DartsPlay play({.stages = {stage, stage}, .prizes = {{"Ninja_Gold", {"IR_Gold", 1000}}}}, 1);
  play.advance(DartsPlay::kBannerTime);
  return play;
}
/// Throws at the moment at which the dart hits this place of the wheel. It turns once in ten seconds.
void throwAt(DartsPlay& play, double place) {
  // At 0.1 turns per second the wheel makes 36 degrees per second, also during the flight. fmod
  // keeps the sign, so 720 is added: leaving the flight aside, place 90 at rotation 200 gives 610,
  // then 250, and not -110.
  const double way = std::fmod(place - play.rotation() - 36 * DartsPlay::kFlightTime + 720, 360);
  play.advance(way / 36);
  play.throwDart();
  play.advance(DartsPlay::kFlightTime + 0.02);
}

TEST(Darts, ADartThatHitsAnotherDartEndsThePlay) {
  DartsPlay play = oneRound(
      {.moveSpeed = 0.1, .dartNum = 4, .initialDart = {0.5}, .initialReward = {0.75}, .reward = {"Ninja_Gold"}});
  // Places in a stage are parts of a turn: the first dart is at 0.5, or 180 degrees, and the prize
  // at 0.75, or 270. A dart 25 degrees from another is fine, 20 from the prize still picks it, and
  // 10 from a dart is a hit.
  throwAt(play, 180 + 25);
  EXPECT_EQ(play.getScore(), 40) << "far enough from the first one";
  EXPECT_TRUE(play.picked().empty());
  throwAt(play, 270 + 20);
  EXPECT_EQ(play.picked(), std::vector<std::string>{"Ninja_Gold"});
  throwAt(play, 180 - 10);
  EXPECT_EQ(play.state(), DartsPlay::State::kMissed);
  EXPECT_TRUE(play.isOver());
  EXPECT_EQ(play.report()["count"].integer(), 2);
  play.throwDart();
  EXPECT_FALSE(play.isFlying());
}

TEST(Darts, TheNextRoundFollowsAndThePlayEndsWithItsTime) {
  DartsPlay play = oneRound({.gameDuration = 12, .moveSpeed = 0.1, .dartNum = 1});
  throwAt(play, 90);
  EXPECT_EQ(play.state(), DartsPlay::State::kBreaks);
  play.advance(DartsPlay::kBreakTime + DartsPlay::kBannerTime + 0.1);
  EXPECT_EQ(play.level(), 2);
  // 0.1 seconds of the round have passed already, so the throw comes at 11.9 of 12 and the time
  // runs out during the flight.
  play.advance(11.8);
  play.throwDart();
  play.advance(1);
  EXPECT_EQ(play.state(), DartsPlay::State::kTimeOver) << "a dart in the air does not count any more";
  EXPECT_EQ(play.getScore(), 40);
}

TEST(Darts, TheWheelTurnsBackSmoothlyToTheSameSpeed) {
  DartsPlay play = oneRound({.moveSpeed = 0.5, .direction = 1.02, .revertPoint = {1, 3, 1}, .dartNum = 1});
  // The slowest speed seen in any frame. A wheel that jumped from 0.5 to -0.5 would leave it at
  // 0.5.
  double least = 1;
  for (int i = 0; i < 120 && play.speed() > -0.5; ++i) {
    play.advance(1.0 / 60);
    least = std::min(least, std::abs(play.speed()));
  }
  EXPECT_DOUBLE_EQ(play.speed(), -0.5);
  EXPECT_LT(least, 0.05) << "through standstill";
}

}  // namespace
}  // namespace qel
