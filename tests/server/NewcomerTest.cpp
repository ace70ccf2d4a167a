#include "support/Newcomer.h"
#include "support/Tables.h"

#include <gtest/gtest.h>

namespace qel {
namespace {

struct Chapter {
  int won = 0, lost = 0;
};

Chapter playFirstChapter(int seed, Newcomer::Habit habit) {
  ManualClock clock;
  Newcomer newcomer(clock, testConfig(), testStrings(), seed, habit);
  Chapter chapter;
  for (const Value& point : testConfig().getRecordById("StageMap", "M01")["SubPoint"].items()) {
    const Newcomer::Way way = newcomer.win(point.text());
    chapter.lost += way.fights - way.through;
    if (!way.through) break;
    ++chapter.won;
  }
  return chapter;
}

/// The first hour of play with all that it depends on: heroes, skills, tables, rewards, and automatic play.
TEST(Newcomers, GetThroughTheFirstChapterAndLoseNowAndThen) {
  constexpr int kPlayers = 6;
  int lost = 0;
  for (int seed = 1; seed <= kPlayers; ++seed) {
    const Chapter chapter = playFirstChapter(seed, Newcomer::Habit::Beaten);
    EXPECT_EQ(chapter.won, 8) << "player " << seed;
    lost += chapter.lost;
  }
  EXPECT_GE(lost, kPlayers) << "nobody learns what growing is for";
  EXPECT_LE(lost, kPlayers * 10) << "too hard for a beginning";
}

TEST(Newcomers, DontGetFarWithoutGrowing) {
  const Chapter chapter = playFirstChapter(1, Newcomer::Habit::Never);
  EXPECT_GE(chapter.won, 3);
  EXPECT_LT(chapter.won, 8);
}

}  // namespace
}  // namespace qel
