// Functions that make sure that each hour and week counts once, even when the date jumps.
#include "server/core/Lived.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace qel {
namespace {

constexpr std::int64_t kHour = 3600, kDay = 24 * kHour, kToday = 20'000 * kDay;

/// A store that earns one item an hour and holds ten. Each visit empties it.
struct Store {
  int visit(std::int64_t now) {
    since = std::max(std::min(since, now), filledUntil(filled, now));
    const std::int64_t hours = std::clamp<std::int64_t>((now - since) / kHour, 0, 10);
    since = std::max(since, now);
    return static_cast<int>(hours);
  }
  Value filled;
  std::int64_t since = kToday;
};

TEST(Lived, AStoreFillsOnceForEachHour) {
  Store store;
  EXPECT_EQ(store.visit(kToday), 0);
  EXPECT_EQ(store.visit(kToday + 4 * kHour), 4);
  EXPECT_EQ(store.visit(kToday + kDay), 10);
  // The date jumps between today and tomorrow.
  for (int times = 0; times < 5; ++times) {
    EXPECT_EQ(store.visit(kToday + 5 * kHour), 0);
    EXPECT_EQ(store.visit(kToday + kDay), 0);
  }
  EXPECT_EQ(store.visit(kToday + kDay + 3 * kHour), 3) << "and then time goes on";
}

TEST(Lived, AStoreGoesOnFillingAfterAWrongDate) {
  Store store;
  store.visit(kToday);
  EXPECT_EQ(store.visit(kToday + 40 * kDay), 10);
  EXPECT_EQ(store.visit(kToday + 60), 0);
  EXPECT_EQ(store.visit(kToday + 2 * kHour + 60), 2);
}

/// Hours of the last month stay known, however often somebody visits and wherever the date jumps.
TEST(Lived, HoursOfTheLastMonthNeverFillAStoreAgain) {
  Store store;
  for (int hour = 0; hour <= 30 * 24; ++hour) EXPECT_EQ(store.visit(kToday + hour * kHour), hour ? 1 : 0);
  for (int day = 29; day > 0; --day) EXPECT_EQ(store.visit(kToday + day * kDay + 5 * kHour), 0) << day;
  for (int day = 1; day < 30; ++day) EXPECT_EQ(store.visit(kToday + day * kDay + 7 * kHour), 0) << day;
}

TEST(Lived, AWeekPaysEachPlayerOnce) {
  Value paid;
  for (int week = 1; week <= 500; ++week) {
    EXPECT_TRUE(markIfUnpaid(paid, week, "1_1")) << week;
    EXPECT_FALSE(markIfUnpaid(paid, week, "1_1")) << week;
    EXPECT_TRUE(markIfUnpaid(paid, week, "2_1")) << week;
    // The date jumps back by a week.
    if (week > 1) EXPECT_FALSE(markIfUnpaid(paid, week - 1, "2_1")) << week;
  }
  EXPECT_LE(paid.size(), 3u) << "it doesn't grow with the years";

  paid = Value::list({38, 40});
  EXPECT_FALSE(markIfUnpaid(paid, 40, "1_1")) << "an earlier version has paid it";
  EXPECT_TRUE(markIfUnpaid(paid, 41, "1_1"));
  EXPECT_FALSE(markIfUnpaid(paid, 38, "1_1"));
}

/// The date is wrong in between, each time by something else.
TEST(Lived, WhatAWrongDateHasInterruptedIsStillThere) {
  Value left;
  for (const int wrong : {1000, 1100, 1200, 1300, 800, 700, 600, 500}) {
    keepInterrupted(left, 900, 9);
    keepInterrupted(left, wrong, wrong);
    EXPECT_EQ(takeInterrupted(left, 900).integer(), 9) << wrong;
    EXPECT_TRUE(takeInterrupted(left, 900).isNull()) << "it was taken";
  }
  EXPECT_LE(left.size(), 3u);
}

/// What began on a wrong date begins anew on the right one. A short visit to a wrong date changes no beginning.
TEST(Lived, AWrongDateMovesNoBeginning) {
  constexpr std::int64_t kMillis = 1000 * kDay;
  for (const int wrong : {-9000, -3, 3, 400}) {
    Value life;
    EXPECT_EQ(updateBeginning(life, 20'000 * kMillis), 20'000 * kMillis);
    EXPECT_EQ(updateBeginning(life, (20'001 + wrong) * kMillis), (20'000 + std::min(wrong + 1, 0)) * kMillis) << wrong;
    EXPECT_EQ(updateBeginning(life, 20'001 * kMillis), 20'000 * kMillis) << wrong;
    EXPECT_EQ(life.size(), 1u);
  }
  // The first call comes while the date is 400 days ahead. Later that day comes in truth, and must change nothing.
  Value life;
  updateBeginning(life, 20'400 * kMillis);
  for (int day = 20'000; day < 20'500; ++day) EXPECT_EQ(updateBeginning(life, day * kMillis), 20'000 * kMillis) << day;
}

}  // namespace
}  // namespace qel
