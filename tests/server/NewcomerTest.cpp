/*
 * Simulates new players in the first chapter and checks that it is neither trivial nor too hard.
 * playFirstChapter() takes one seeded player through the points in the order of the table, and the
 * tests vary how that player spends.
 */
#include "support/Newcomer.h"
#include "support/Tables.h"

#include <gtest/gtest.h>

namespace qel {
namespace {

// Counts points won but single fights lost, so one point can add several defeats.
struct Chapter {
  int won = 0, lost = 0;
};

Chapter playFirstChapter(int seed, Newcomer::Spending spending) {
  ManualClock clock;
  Newcomer newcomer(clock, testConfig(), testStrings(), seed, spending);
  Chapter chapter;
  for (const Value& point : testConfig().getRecordById("StageMap", "M01")["SubPoint"].items()) {
    const Newcomer::PointResult result = newcomer.win(point.text());
    // isWon counts as 1: four fights with a victory at the end are three defeats, four without one
    // are four.
    chapter.lost += result.fights - result.isWon;
    if (!result.isWon) break;
    ++chapter.won;
  }
  return chapter;
}

/// The first hour of play with all that it depends on: heroes, skills, tables, rewards, and automatic play.
TEST(Newcomers, GetThroughTheFirstChapterAndLoseNowAndThen) {
  constexpr int kPlayers = 6;
  int lost = 0;
  for (int seed = 1; seed <= kPlayers; ++seed) {
    const Chapter chapter = playFirstChapter(seed, Newcomer::Spending::AfterDefeats);
    EXPECT_EQ(chapter.won, 8) << "player " << seed;
    lost += chapter.lost;
  }
  // Six players together must lose between 6 and 60 fights.
  EXPECT_GE(lost, kPlayers) << "nobody learns what growing is for";
  EXPECT_LE(lost, kPlayers * 10) << "too hard for a beginning";
}

TEST(Newcomers, DontGetFarWithoutGrowing) {
  const Chapter chapter = playFirstChapter(1, Newcomer::Spending::Never);
  EXPECT_GE(chapter.won, 3);
  EXPECT_LT(chapter.won, 8);
}

}  // namespace
}  // namespace qel
