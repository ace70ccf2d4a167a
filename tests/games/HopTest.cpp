/*
 * Plays the frog's way over the roofs without a screen. Simulated players wait, press for the time
 * that rightPress works out, spoiled by their own error, and let go; their median scores must fit
 * the plan, and a nearly perfect player must win and stay under the server's limit. The other
 * tests steer single jumps by hand and compare score, lives and the cat's distance with the
 * settings. Game time passes only through advance, and the clock given to rightPress must have
 * counted all of it since the play began, or the sway is out of step.
 */
#include "qel/gameplay/minigame/model/hop/Hop.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "games/PlayerSkill.h"
#include "support/Tables.h"

namespace qel {
namespace {

MiniJumpPoint settings() {
  return readFields<MiniJumpPoint>(testConfig().requireRecordById("MiniJumpPoint", "JumpPoint_Club"));
}

/// How many seconds the frog has to be pressed to land in the middle of the next roof, which sways meanwhile.
double rightPress(const Hop& hop, const MiniJumpPoint& point, double now) {
  // Where the middle of a roof is at any time since the start of the play. A sway takes 2.4
  // seconds; hop.roofX tells only of the present.
  const auto at = [&](int roof, double time) {
    const Hop::Roof& one = hop.roofs()[static_cast<std::size_t>(roof)];
    return one.x + one.sway * std::sin(time * 2 * std::numbers::pi / 2.4 + one.phase);
  };
  // The frog may sit off the middle and is carried along by its roof, so this distance stays the
  // same while the roof sways.
  const double beside = hop.x() - hop.roofX(hop.floor()), speed = point.band(hop.floor() + 1).speed;
  double press = 0;
  // The press decides when the frog leaves and lands, and so where both roofs are by then, which
  // in turn decides the press. Each round puts in the last result. Without sway the first is
  // already right: a roof 300 away, a frog 10 ahead of its middle and a speed of 200 give 1.45
  // seconds.
  for (int i = 0; i < 8; ++i)
    press = (at(hop.floor() + 1, now + press + point.flight) - at(hop.floor(), now + press) - beside) / speed;
  return press;
}

struct Played {
  double score = 0, seconds = 0;
  bool won = false;
};
Played play(const PlayerSkill& skill, int seed) {
  const MiniJumpPoint point = settings();
  Hop hop(point, seed);
  SkillRandom random(skill, seed);
  double now = 0;
  const auto wait = [&](double seconds) {
    hop.advance(seconds);
    now += seconds;
  };
  // The limit of 300 seconds ends a play that would not finish by itself.
  while (!hop.isOver() && now < 300) {
    wait(hop.frog() == Hop::Frog::kSits ? skill.reaction : 1.0 / 60);
    // The play may have ended, or the frog may have left its seat, during the reaction time.
    if (hop.frog() != Hop::Frog::kSits || hop.isOver()) continue;
    hop.press();
    // The press is worked out before wait() moves the clock. It lasts at least 0.02 seconds, as a
    // large error could otherwise make it negative.
    wait(std::max(rightPress(hop, point, now) + (random.slips() ? 0.3 : random.late()), 0.02));
    hop.letGo();
  }
  return {static_cast<double>(hop.getScore()), now, hop.isWin()};
}

/// Waits until the frog sits again or the play is over.
void rest(Hop& hop) {
  while (hop.frog() != Hop::Frog::kSits && !hop.isOver()) hop.advance(0.1);
}

TEST(Hop, ClumsyFairAndGoodPlayersReachThePlannedScores) {
  const auto score = [](const PlayerSkill& skill) {
    return medianOf(150, [&](int seed) { return play(skill, seed).score; });
  };
  EXPECT_NEAR(score(kClumsy), 580, 90);
  EXPECT_NEAR(score(kFair), 1010, 150);
  EXPECT_NEAR(score(kGood), 2300, 350);
  EXPECT_LT(medianOf(50, [](int seed) { return play(kGood, seed).seconds; }), 115);
}

TEST(Hop, TheQuickestPlayStaysBelowTheScoreLimitOfTheServer) {
  const Value& most = testConfig().requireRecordById("ClubGame", "ClubGame_Jump")["MaxScore"];
  for (int seed = 1; seed <= 20; ++seed) {
    // Without errors and with hardly a pause between jumps, this player collects points about as
    // fast as the game allows.
    const Played best = play({.error = 0, .slips = 0, .reaction = 0.02}, seed);
    EXPECT_TRUE(best.won);
    EXPECT_LE(best.score, most["start"].number() + most["second"].number() * best.seconds);
  }
}

TEST(Hop, APlayDependsOnItsSeedAndNotOnTheLengthOfFrames) {
  Hop smooth(settings(), 7), rough(settings(), 7);
  for (Hop* hop : {&smooth, &rough}) hop->press();
  // Thirty short frames make the same half second as the single long one, and press and roofs must
  // come out equal.
  for (int i = 0; i < 30; ++i) smooth.advance(1.0 / 60);
  rough.advance(0.5);
  EXPECT_DOUBLE_EQ(smooth.reach(), rough.reach());
  EXPECT_DOUBLE_EQ(smooth.roofs()[3].x, rough.roofs()[3].x);
  EXPECT_NE(Hop(settings(), 8).roofs()[3].x, rough.roofs()[3].x);
}

TEST(Hop, LandingsInTheMiddleScoreMoreInARowAndAShortJumpCostsNoLife) {
  const MiniJumpPoint point = settings();
  Hop hop(point, 3);
  hop.press();
  hop.advance(0.05);
  hop.letGo();
  rest(hop);
  EXPECT_EQ(hop.lives(), point.lives) << "a short jump that ends on the same roof";
  EXPECT_EQ(hop.floor(), 0);
  int expected = 0;
  for (int roof = 1; roof <= 3; ++roof) {
    hop.press();
    // Reckons with the roofs as they stand now and leaves out their sway, unlike rightPress.
    hop.advance((hop.roofX(roof) - hop.x()) / point.band(roof).speed);
    hop.letGo();
    rest(hop);
    // The bonus grows with each landing in a row. With 10 for a roof and 5 for its middle, three
    // landings bring 15, 20 and 25, together 60.
    expected += point.floorScore + point.middleScore * roof;
    EXPECT_EQ(hop.getScore(), expected);
  }
  hop.press();
  hop.advance(2);
  // The frog jumps far beyond the next roof.
  hop.letGo();
  rest(hop);
  EXPECT_EQ(hop.lives(), point.lives - 1);
  // A fall ends the row, so the bonus starts again from its first step.
  EXPECT_EQ(hop.lampsInARow(), 0);
  EXPECT_EQ(hop.floor(), 3) << "the frog is put back on its last roof";
}

TEST(Hop, TheCatFollowsAlsoWhileTheFrogJumps) {
  const MiniJumpPoint point = settings();
  Hop hop(point, 3);
  hop.press();
  hop.advance((hop.roofX(1) - hop.x()) / point.band(1).speed);
  hop.letGo();
  const double before = hop.catDistance();
  hop.advance(point.flight / 2);
  // The cat value is the seconds that the cat needs for one unit of distance, so a larger one
  // means a slower cat. With a flight of 0.6 and a value of 3, half a flight brings it 0.1 closer.
  EXPECT_NEAR(before - hop.catDistance(), point.flight / 2 / point.band(1).cat, 0.02);
}

TEST(Hop, EndsByItselfWhenThePlayerDoesNothing) {
  Hop hop(settings(), 1);
  double seconds = 0;
  // The bound of 60 seconds lets the test fail rather than hang if the cat never comes.
  for (; !hop.isOver() && seconds < 60; seconds += 0.1) hop.advance(0.1);
  EXPECT_TRUE(hop.isOver()) << "the cat has caught the frog three times";
  EXPECT_EQ(hop.getScore(), 0);
  // Once the play is over, a press must not start another jump.
  hop.press();
  EXPECT_NE(hop.frog(), Hop::Frog::kPressed);
}

}  // namespace
}  // namespace qel
