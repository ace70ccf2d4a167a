/*
 * Checks the small decisions behind the hero and skill pages with hand-written input and no client
 * or screen. Tables are written as JSON and parsed by one helper, and other input is built
 * directly as structs. The numbers lie on both sides of each limit that is tested, so a comparison
 * that is off by one fails here.
 */
#include <gtest/gtest.h>

#include "common/Json.h"
#include "qel/gameplay/develop/model/skill/SkillAdvice.h"
#include "qel/gameplay/hero/controller/ExpBar.h"
#include "qel/gameplay/hero/controller/FeedPace.h"
#include "qel/gameplay/hero/controller/ListedHero.h"

namespace qel {
namespace {

Value json(std::string_view text) { return parseJson(text).value; }

TEST(FeedPace, GivesExpItemsFasterAtEachThreshold) {
  const Value record = json(R"({"ExpConsumeRate": [{"level": 1, "count": [10, 30]}, {"level": 40, "count": [1, 2, 4]}],
                             "ExpConsumeSpeed": [{"level": 1, "speed": [0.2, 0.1, 0.05]}],
                             "ExpConsumeConut": [{"level": 1, "count": [1, 2, 5]}]})");
  const RowOf<"ExpConsume"> row(record);
  // Level 39 still uses the list from level 1, with thresholds 10 and 30. Three speeds belong to
  // two thresholds: one before the first, one from the first on and one from the second on.
  const FeedPace pace(row, 39);
  // The interval changes at the first threshold itself, the batch one item later: 10 gives 0.1
  // with a batch of 1, and 11 gives 2. At the second threshold, 30, both change together.
  const struct {
    int count;
    double interval;
    int batch;
  } cases[] = {{0, 0.2, 1}, {9, 0.2, 1}, {10, 0.1, 1}, {11, 0.1, 2}, {29, 0.1, 2}, {30, 0.05, 5}, {500, 0.05, 5}};
  for (const auto& c : cases) {
    EXPECT_EQ(pace.interval(c.count), c.interval) << c.count;
    EXPECT_EQ(pace.batch(c.count), c.batch) << c.count;
  }
  EXPECT_TRUE(FeedPace(row, 40).isThreshold(2)) << "another list from another level on";
  EXPECT_EQ(FeedPace(row, 40).batch(1), 1);
  EXPECT_EQ(FeedPace(row, 40).batch(2), 5) << "only the first threshold still has the old batch";
  EXPECT_EQ(FeedPace({}, 1).batch(7), 1) << "without a row, items are given one by one";
}

TEST(ExpBar, PassesEveryLevelAndStopsAtTheHerosExperience) {
  const HeroGrowth::ExpResult target{14, 30, 0};
  ExpBar bar{11, 950};
  std::vector<int> reached;
  int frames = 0;
  // The bound of 500 frames ends the test if the bar never rests.
  for (ExpBar::Step step; (step = bar.follow(target, 1000)) != ExpBar::Step::Rests && frames < 500; ++frames)
    if (step == ExpBar::Step::LevelUp) reached.push_back(bar.level);
  EXPECT_EQ(reached, (std::vector<int>{12, 13, 14}));
  EXPECT_EQ(bar.exp, 30);
  EXPECT_LT(frames, 60) << "nobody waits two seconds for three levels";

  // When the server knows less experience than the bar shows, the bar takes the server's numbers at once.
  bar.follow({9, 5, 0}, 1000);
  EXPECT_EQ(bar.level, 9);
  EXPECT_EQ(bar.exp, 5);
}

TEST(SkillAdvice, MarksAffordableSkillsThatLagBehindForBeginners) {
  using enum SkillLockState;
  const SkillAdvice::PlayerState rich{.heroLevel = 10,
                                      .playerLevel = 10,
                                      .points = 20,
                                      .gold = 500,
                                      .gap = 3,
                                      .enoughPoints = 10,
                                      .lastPlayerLevel = 28};
  // With the hero at level 10 and a gap of 3, the first skill lags far enough (10 - 7) and costs
  // 100 of 500 gold. The next two lag but cost 900, the fourth can be unlocked, the fifth is
  // locked, and the last lags by 2.
  const std::vector<SkillAdvice::SkillState> skills = {{kUnLock, 7, 100},  {kUnLock, 7, 900}, {kUnLock, 1, 900},
                                                       {kCanUnLock, 0, 0}, {kLock, 0, 0},     {kUnLock, 8, 10}};
  const auto with = [&](auto change) {
    // Works on a copy, so one case can't change the next.
    SkillAdvice::PlayerState player = rich;
    change(player);
    return SkillAdvice::of(skills, player);
  };
  EXPECT_EQ(SkillAdvice::of(skills, rich).slots, (std::vector<bool>{true, false, false, true, false, false}));
  EXPECT_TRUE(SkillAdvice::of(skills, rich).levelUp);
  const std::vector<bool> onlyTheNewOne = {false, false, false, true, false, false};
  EXPECT_EQ(with([](auto& p) { p.points = 10; }).slots, onlyTheNewOne) << "not plenty yet";
  EXPECT_EQ(with([](auto& p) { p.playerLevel = 29; }).slots, onlyTheNewOne) << "no beginner any more";
  EXPECT_EQ(with([](auto& p) { p.gold = 99; }).slots, onlyTheNewOne) << "none can be paid";
  // At hero level 9 the skills at level 7 lag by 2, less than the gap.
  EXPECT_FALSE(with([](auto& p) { p.heroLevel = 9; }).levelUp) << "only one lags that far";

  const Value steps = json(R"({"12": 5, "30": 10})");
  for (const auto& [level, levels] : {std::pair{11, 1}, {12, 5}, {29, 5}, {30, 10}})
    EXPECT_EQ(skillLevelsPerTap(steps, level), levels) << level;
}

TEST(HeroList, SortsHeroesThatCanBeMadeThenOwnedOnesThenTheOthers) {
  // The input is mixed on purpose. Among the owned, higher combat comes first, and among the
  // others 39 of 40 pieces comes before 1 of 80.
  std::vector<ListedHero> heroes = {{.id = "far", .pieces = 1, .piecesNeeded = 80},
                                    {.id = "weak", .owned = true, .combat = 10},
                                    {.id = "near", .pieces = 39, .piecesNeeded = 40},
                                    {.id = "strong", .owned = true, .combat = 99},
                                    {.id = "ready", .pieces = 40, .piecesNeeded = 40}};
  sortHeroes(heroes);
  std::vector<std::string> order;
  for (const ListedHero& hero : heroes) order.push_back(hero.id);
  EXPECT_EQ(order, (std::vector<std::string>{"ready", "strong", "weak", "near", "far"}));
}

}  // namespace
}  // namespace qel
