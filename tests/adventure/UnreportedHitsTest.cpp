/*
 * Checks how hits get their numbers before the server has counted them and when they are reported.
 * A hit continues the count in the enemy's data, a report stays open until it is answered, and
 * only then can the next one be taken.
 */
#include "qel/gameplay/adventure/controller/UnreportedHits.h"

#include <gtest/gtest.h>

namespace qel {
namespace {

/// An enemy after so many hits by the player (strikes) and automatic hits (helps).
Value enemyAfter(int strikes, int helps) { return Value::map({{"strikes", strikes}, {"helps", helps}}); }

TEST(UnreportedHits, ContinueTheNumbersInThePlayersDataUntilTheServerAnswers) {
  UnreportedHits hits;
  Value enemy = enemyAfter(7, 2);
  EXPECT_EQ(hits.addPlayerHit(enemy), 7);
  EXPECT_EQ(hits.addPlayerHit(enemy), 8);
  EXPECT_EQ(hits.addAutoHit(enemy), 2);
  const auto first = hits.takeReport();
  ASSERT_TRUE(first);
  EXPECT_EQ(first->playerHits, 2);
  EXPECT_EQ(first->autoHits, 1);
  EXPECT_EQ(hits.addPlayerHit(enemy), 9) << "hits under way to the server count, too";
  EXPECT_EQ(hits.playerHitsAhead(), 3);
  EXPECT_FALSE(hits.takeReport()) << "one report at a time";

  enemy = enemyAfter(9, 3);
  hits.answered();
  // The answer has settled the two reported hits, and the third is still ahead. With 9 in the
  // data, the next number is therefore 10.
  EXPECT_EQ(hits.playerHitsAhead(), 1);
  EXPECT_EQ(hits.addPlayerHit(enemy), 10);
  EXPECT_EQ(hits.takeReport()->playerHits, 2);
  hits.answered();
  EXPECT_FALSE(hits.takeReport()) << "no hit is reported twice";
}

TEST(UnreportedHits, AreReportedWhenThePlayerPauses) {
  UnreportedHits hits;
  hits.addTime(60);
  EXPECT_FALSE(hits.shouldReport());
  hits.addPlayerHit(enemyAfter(0, 0));
  hits.addTime(1);
  EXPECT_FALSE(hits.shouldReport());
  // Two seconds have passed since the last hit, and that pause is long enough.
  hits.addTime(1);
  EXPECT_TRUE(hits.shouldReport());
}

}  // namespace
}  // namespace qel
