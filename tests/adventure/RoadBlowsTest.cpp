/*
 * Checks how blows are numbered ahead of the server and when they are reported. The numbers go on
 * from the counts in the enemy's data, and only one report may be under way at a time.
 */
#include "qel/gameplay/adventure/controller/RoadBlows.h"

#include <gtest/gtest.h>

namespace qel {
namespace {

Value enemyAfter(int strikes, int helps) { return Value::map({{"strikes", strikes}, {"helps", helps}}); }

TEST(RoadBlows, KeepTheirNumbersWhileTheServerIsBehind) {
  RoadBlows blows;
  Value enemy = enemyAfter(7, 2);
  EXPECT_EQ(blows.strike(enemy), 7);
  EXPECT_EQ(blows.strike(enemy), 8);
  EXPECT_EQ(blows.help(enemy), 2);
  const auto first = blows.takeReport();
  ASSERT_TRUE(first);
  EXPECT_EQ(first->strikes, 2);
  EXPECT_EQ(first->helps, 1);
  // The data still says 7, and the two blows under way make this one number 9.
  EXPECT_EQ(blows.strike(enemy), 9) << "what is on its way counts, too";
  EXPECT_EQ(blows.strikesAhead(), 3);
  EXPECT_FALSE(blows.takeReport()) << "one report at a time";

  enemy = enemyAfter(9, 3);
  blows.answered();
  EXPECT_EQ(blows.strikesAhead(), 1);
  EXPECT_EQ(blows.strike(enemy), 10);
  EXPECT_EQ(blows.takeReport()->strikes, 2);
  blows.answered();
  EXPECT_FALSE(blows.takeReport()) << "nothing is told twice";
}

TEST(RoadBlows, AreToldWhenThePlayerPauses) {
  RoadBlows blows;
  blows.pass(60);
  EXPECT_FALSE(blows.shouldReport());
  blows.strike(enemyAfter(0, 0));
  blows.pass(1);
  EXPECT_FALSE(blows.shouldReport());
  // The idle minute before the blow does not count; two seconds after it do.
  blows.pass(1);
  EXPECT_TRUE(blows.shouldReport());
}

}  // namespace
}  // namespace qel
