/*
 * Pins down how numbers are rounded, written and read, and which sequence the random generator
 * gives for a seed. The expected states are fixed numbers, so a change to the generator's
 * arithmetic shows up at once.
 */
#include <gtest/gtest.h>

#include <limits>

#include "common/Number.h"
#include "common/Random.h"

namespace qel {
namespace {

TEST(Number, FloorToleratesRoundingErrors) {
  // 1.15 * 100 is 114.99999999999999 as a double, which a plain floor would turn into 114. The
  // tolerance lifts 2.9999995, which is 0.0000005 short of 3, but not 2.999998, which is 0.000002
  // short.
  EXPECT_EQ(floorFixed(1.15 * 100), 115);
  EXPECT_EQ(floorFixed(2.9999995), 3);
  EXPECT_EQ(floorFixed(2.999998), 2);
  EXPECT_EQ(floorFixed(-0.0000005), 0);
}

TEST(Number, IsShownAsAPersonWouldWriteIt) {
  for (const auto& [number, text] :
       std::vector<std::pair<double, std::string>>{{12, "12"},
                                                   {-0.0, "0"},
                                                   {0.1 + 0.2, "0.3"},
                                                   {-3.25, "-3.25"},
                                                   {318900, "318900"},
                                                   {2e9, "2000000000"},
                                                   {std::numeric_limits<double>::infinity(), "0"}})
    EXPECT_EQ(numberText(number), text);
  // The sum is 0.30000000000000004. numberText shortens it to 0.3, so a number that must come back
  // unchanged needs exactNumberText.
  EXPECT_EQ(parseNumber(exactNumberText(0.1 + 0.2)), 0.1 + 0.2);
  EXPECT_EQ(parseNumber(" 12 "), 12);
  for (const char* none : {"", "x", "1x", "1 2", "nan", "inf"}) EXPECT_FALSE(parseNumber(none)) << none;
}

TEST(Random, GivesTheSameSequenceEverywhere) {
  for (const auto& [seed, states] : std::vector<std::pair<int, std::vector<int>>>{
           {0, {227, 25370, 31189}}, {65536, {227, 25370, 31189}}, {1, {32384, 5475, 30106}}, {-1, {33606}}}) {
    Random random(seed);
    EXPECT_EQ(random.getRandomseed(), seed);
    for (const int state : states) {
      EXPECT_EQ(random.rand(), state / 65536.0);
      EXPECT_EQ(random.getRandomseed(), state);
    }
  }
  EXPECT_EQ(Random(1).random(6), 3);
  EXPECT_EQ(Random(5).random(4, 4), 4);
  Random random(0);
  // An empty list gives 1 and still uses up a number: the next call works with 25370 / 65536 =
  // 0.387, the second after seed 0. A number above the last bound gives the position after it, as
  // 0.476 does for {0.3}.
  EXPECT_EQ(random.discreteRandom({}), 1);
  // The random number is 0.387.
  EXPECT_EQ(random.discreteRandom({0.25, 0.5, 1}), 2);
  // The random number is 0.476.
  EXPECT_EQ(random.discreteRandom({0.3}), 2);
}

}  // namespace
}  // namespace qel
