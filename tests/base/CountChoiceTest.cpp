/*
 * Checks how a count is chosen between a least and a greatest value, by steps or by percent.
 * upTo() finds the greatest count from a limit, the means and the price.
 */
#include "qel/gameplay/common/CountChoice.h"

#include <gtest/gtest.h>

namespace qel {
namespace {

TEST(CountChoice, StaysBetweenLeastAndWhatCanBePaid) {
  // 1000 pays for three at 300 each, well below the limit of 100. A price of 0 below leaves just
  // the limit.
  EXPECT_EQ(CountChoice::upTo(100, 1000, 300).most, 3);
  EXPECT_EQ(CountChoice::upTo(100, 0, 300).most, 1) << "one can always be chosen";
  EXPECT_EQ(CountChoice::upTo(100, 50, 0).most, 100);

  CountChoice choice{1, 3};
  EXPECT_TRUE(choice.step(2));
  EXPECT_FALSE(choice.step(1));
  choice.setPercent(0);
  EXPECT_EQ(choice.count, 0);
  EXPECT_FALSE(choice.step(-1));
  EXPECT_EQ((CountChoice{0, 0}).percent(), 0);
  EXPECT_EQ((CountChoice{1, 1, 1}).percent(), 100) << "1 of 1 is all";
}

TEST(CountChoice, RoundsDownOrToTheNearestCount) {
  using enum CountChoice::Rounding;
  // The percent is taken of the span above the least count. From 1 to 5, 49 percent is 1 + 1.96 =
  // 2.96, rounded down to 2. From 0 to 3, 17 percent is 0.51, and the nearest count is 1.
  const struct {
    int least, most;
    CountChoice::Rounding rounding;
    double percent;
    int count;
  } cases[] = {{0, 3, Down, 99, 2},    {0, 3, Down, 100, 3},    {1, 5, Down, 0, 1},     {1, 5, Down, 49, 2},
               {1, 5, Down, 50, 3},    {1, 1, Down, 70, 1},     {0, 3, Nearest, 16, 0}, {0, 3, Nearest, 17, 1},
               {0, 1, Nearest, 50, 1}, {0, 0, Nearest, 100, 0}, {0, 7, Nearest, 100, 7}};
  for (const auto& c : cases) {
    CountChoice choice{0, c.most, c.least, c.rounding};
    choice.setPercent(c.percent);
    EXPECT_EQ(choice.count, c.count) << c.least << " to " << c.most << " at " << c.percent;
  }
}

}  // namespace
}  // namespace qel
