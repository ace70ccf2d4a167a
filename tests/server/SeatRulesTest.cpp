// Formulas of the Seat War: where neighbours march, how strong they are, and what remains after a season.
#include "server/features/campwar/SeatRules.h"

#include <gtest/gtest.h>

#include "config/ConfigReader.h"
#include "support/Tables.h"

namespace qel {
namespace {

// Returns a reference into the shared test tables, so the tests below check the formulas with the
// game's own constants.
const Value& rules(const char* name) { return testConfig().constant(name); }

// The value of the seat is the base, and each of the two flags multiplies it by 4: 3 becomes 12
// with either one, and 1 becomes 16 with both.
TEST(SeatRules, BetterSeatsAreAttackedMoreOften) {
  const Value& paper = rules("GB_Paper");
  EXPECT_EQ(seatTickets(paper, 1, false, false), 1);
  EXPECT_EQ(seatTickets(paper, 3, false, false), 3);
  EXPECT_EQ(seatTickets(paper, 3, true, false), 12) << "whoever is ahead has more to lose";
  EXPECT_EQ(seatTickets(paper, 3, false, true), 12);
  EXPECT_EQ(seatTickets(paper, 1, true, true), 16);
}

// The second argument spreads neighbours from 0.6 at 0 to 1.2 at 39. The third adds strength: 2
// give 0.1 more, while 100 give only 0.3, where the addition stops.
TEST(SeatRules, NeighboursRangeFromWeakerToStrongerThanTheMedianPlayer) {
  const Value& paper = rules("GB_Paper");
  EXPECT_DOUBLE_EQ(neighbourStrength(paper, 0, 0), 0.6);
  EXPECT_DOUBLE_EQ(neighbourStrength(paper, 39, 0), 1.2);
  EXPECT_DOUBLE_EQ(neighbourStrength(paper, 0, 2), 0.7) << "keener where people are missing";
  EXPECT_DOUBLE_EQ(neighbourStrength(paper, 0, 100), 0.9) << "but not without end";
}

// The bonus grows as seats fall from the first bound to the second and stays constant outside
// them.
TEST(SeatRules, ACampWithFewSeatsGetsStrongerHeroes) {
  const Value& map = testConfig().getDataByNameIdAndKey("GBCMap", "GBMap6_6", "GroupAttr");
  const int from = map["Seats"].at(0).asInt(), to = map["Seats"].at(1).asInt();
  ASSERT_GT(from, to);
  EXPECT_EQ(attributeFactorFor(map, 49), 1);
  EXPECT_EQ(attributeFactorFor(map, from), 1);
  EXPECT_GT(attributeFactorFor(map, from - 1), 1);
  EXPECT_DOUBLE_EQ(attributeFactorFor(map, to), 1 + map["Banner"].number());
  EXPECT_DOUBLE_EQ(attributeFactorFor(map, 0), attributeFactorFor(map, to));
}

// The first number is the victor's strength: the more it exceeds the other, the more health is
// kept. At least 0.05 remains, and two zeros give 1 instead of a division by zero.
TEST(SeatRules, AHardFightCostsTheVictorMoreHealth) {
  const Value& all = rules("GB_Rules");
  EXPECT_DOUBLE_EQ(keptAfterWin(all, 100, 100), 0.45);
  EXPECT_GT(keptAfterWin(all, 200, 100), 0.6);
  EXPECT_DOUBLE_EQ(keptAfterWin(all, 100, 10'000), 0.05);
  EXPECT_DOUBLE_EQ(keptAfterWin(all, 0, 0), 1);
}

// Only full hundreds count, so 250 gives 2, and a season brings 300 at most.
TEST(SeatRules, LeftoversOfASeasonBecomeCrystals) {
  const Value& change = rules("GB_SeasonChange");
  EXPECT_EQ(crystalsFor(change, 99), 0);
  EXPECT_EQ(crystalsFor(change, 250), 2);
  EXPECT_EQ(crystalsFor(change, 1'000'000), 300);
}

}  // namespace
}  // namespace qel
