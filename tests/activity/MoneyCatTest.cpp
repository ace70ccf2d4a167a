// MoneyCatActivity: which diamonds the player may stake, and how many he gets back.
#include <gtest/gtest.h>

#include "qel/gameplay/activity/model/MoneyCatActivity.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "support/ActivityPlayer.h"
#include "support/CheckLayout.h"

namespace qel {
namespace {

struct Cat : ActivityPlayer {
  Cat() : ActivityPlayer("Act_Cat") {}
  std::int64_t diamonds() { return held("IR_Diamond"); }
  bool plays(const char* heap) { return isGranted(101, Value::map({{"id", heap}})); }
  /// Sets how many diamonds the player has ever bought.
  void setBought(std::int64_t bought) {
    // The total is written before the deed is reported, so whatever reacts to the payment already
    // finds the new sum.
    player().set("player.vipExp", bought);
    player().did({DeedKind::kPay, 1, {}});
  }
};

TEST(MoneyCat, EachBoughtDiamondCanBeStakedOnce) {
  Cat cat;
  // The player owns diamonds from the start, but none of them were bought, so nothing may be
  // staked.
  EXPECT_FALSE(cat.plays("WealthyCat1")) << "diamonds that were not bought don't count";
  cat.setBought(300);
  const std::int64_t before = cat.diamonds();
  EXPECT_TRUE(cat.plays("WealthyCat1"));
  // This is the gain after the stake was paid. A gain of 88 means 176 came back, and the upper
  // bound of 132 means 220.
  const std::int64_t won = cat.diamonds() - before;
  EXPECT_GE(won, 88) << "at least twice the stake";
  EXPECT_LE(won, 88 * 3 / 2);
  EXPECT_EQ(cat.activity<MoneyCatActivity>().getStakeable(), 300 - 88);
  EXPECT_FALSE(cat.plays("WealthyCat1")) << "each heap once in a run";
  // After the first heap 300 - 88 = 212 are left, less than the 288 asked for here.
  EXPECT_FALSE(cat.plays("WealthyCat2")) << "288 are more than the player may still stake";
  EXPECT_FALSE(cat.plays("WealthyCat9")) << "this heap needs a higher VIP level";
  EXPECT_FALSE(cat.plays("WealthyCat0"));
}

TEST(MoneyCat, CanBePlayedOnItsScreenInEachRun) {
  Cat cat;
  cat.open("MoneyCatActivityView", Value::map({{"activityId", cat.id}})).run(2);
  EXPECT_TRUE(cat.shows("He wants 88 fresh Prisms from the Till, without the extras. He sees 0."));
  cat.setBought(1000);
  cat.run(1);
  checkLayout(cat, "cat.png");
  const std::int64_t before = cat.diamonds();
  cat.tap("main.foot.btn_play").tap("Yes").run(4);
  checkLayout(cat, "cat-played.png");
  EXPECT_GT(cat.diamonds(), before);
  EXPECT_FALSE(cat.shows("main.foot.btn_play")) << "this heap was staked already";
  // Four weeks later a new run has begun and the heap may be staked again. Of the 1,000 bought
  // diamonds 912 are still unused, enough for another 88.
  cat.clock().advance(28 * 86'400);
  cat.run(1);
  EXPECT_TRUE(cat.plays("WealthyCat1")) << "the other bought diamonds can still be staked";
}

}  // namespace
}  // namespace qel
