/*
 * Drives the collection feature through a test server and checks both the reply codes and the
 * numbers that result. A test changes the stored data of one player with `change`, or sends a
 * request with `code`, then reads the effect back from the model objects in `world()`. Bonuses are
 * followed beyond the collection itself, into team combat, hero attributes and the energy cost
 * system. Most checks compare with a value taken earlier in the same test, so the order of steps
 * matters.
 */
#include <gtest/gtest.h>

#include "TestServer.h"
#include "legs/TimeUtil.h"
#include "protocol/collection.h"
#include "protocol/develop.h"
#include "qel/gameplay/collection/model/Collection.h"
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"

namespace qel {
namespace {

using namespace protocol::collection;
using namespace protocol::develop;

// Every test starts from a won campaign and player level 40. That is above level 17, where files
// open, so file bonuses already count unless a test lowers the level first.
struct CollectionTest : TestServer {
  CollectionTest() {
    winCampaign();
    change(kAnn, [](PlayerData& data) { data.set("player.level", 40); });
  }
  Collection& collection() { return world().get<Collection>(); }
  void join(const char* hero) {
    change(kAnn, [&](PlayerData& data) {
      give(data, Value::list({Value::map({{"type", 3}, {"code", hero}, {"amount", 1}})}));
    });
  }
  void grow(const char* hero, const char* field, int value) {
    change(kAnn, [&](PlayerData& data) { data.set(heroPath(hero, field), value); });
  }
  // Builds a new CombatSystem on each call, so two results can be compared around a change to the
  // player.
  double combat() { return CombatSystem(world()).getSimpleTeamCombat(TeamType::kMain); }
};

TEST_F(CollectionTest, ACompleteTeamMakesEverybodyStronger) {
  const CollectionTeam& friends = collection().getGroupList().front();
  EXPECT_FALSE(collection().isComplete(friends)) << "Avela is missing";
  EXPECT_EQ(collection().getTotalEnergyEffect(), 0);
  // Has to be read before the join, since the later check needs the strength of the incomplete
  // team.
  const double before = combat();
  join("H009");
  EXPECT_TRUE(collection().isComplete(friends));
  EXPECT_EQ(collection().getTeamLevel(friends), 1);
  EXPECT_GT(combat(), before) << "the main team is the same as before";
  EXPECT_EQ(collection().getTotalEnergyEffect(), 50);
  EXPECT_EQ(ConsumeSystem(world()).getBasePower(0, GameEnvType::kNormal), 50) << "which is what a battle asks for";
}

TEST_F(CollectionTest, PaysTheRewardForAGroupsStarsOnce) {
  const auto take = [&](int star) {
    return code(kGroupReward, Value::map({{"groupId", "CollectGroup_1"}, {"star", star}}));
  };
  // Hero H002 has not been grown yet, so the group is short of six stars. The same request
  // succeeds once the star field is raised.
  EXPECT_EQ(take(6), kConditionMissing);
  grow("H002", "star", 6);
  EXPECT_EQ(take(6), 0) << "the stars of those who are here count";
  EXPECT_EQ(take(6), kAlreadyDone);
  // A star count without a prize gives the same code as an unmet condition, while an unknown group
  // is a bad request.
  EXPECT_EQ(take(7), kConditionMissing) << "there is no such prize";
  EXPECT_EQ(code(kGroupReward, R"({"groupId": "nobody", "star": 6})"), kBadRequest);
}

TEST_F(CollectionTest, AFileGainsExpWhenItsHeroesGrow) {
  // The file of Brenic.
  const CollectionFile& file = *collection().getFileList()[2];
  // `file` is a reference kept across `grow`, so the later checks read the updated object without
  // fetching it again.
  EXPECT_EQ(file.level, 2) << "250 for joining: two levels of 100";
  EXPECT_EQ(file.curExp, 50);
  grow("H002", "quality", 33);
  EXPECT_EQ(file.level, 6) << "520 more make 770: five levels of 100, one of 200";
  EXPECT_EQ(file.curExp, 70);
  const auto& groups = world().get<EffectManager>().groups();
  const auto given = groups.find("CollectionFile/CollectFile_3");
  ASSERT_NE(given, groups.end());
  // The effect registered for the file carries its level as the number: level 6 gives 6.
  EXPECT_EQ(given->second.attributes.front().attrNum, 6);
}

TEST_F(CollectionTest, ShowsTheAttributesThatHeroesReallyGet) {
  const auto reach = [this](int level) { change(kAnn, [&](PlayerData& data) { data.set("player.level", level); }); };
  reach(16);
  join("H009");
  EXPECT_EQ(collection().getAttributes()["ATK"], 5) << "of a complete team alone: files open with level 17";
  // Taken at level 16 with the team already complete, so the team's 5 is included and the later
  // difference comes from the files alone.
  const double before = hero("H002").getAttr("ATK");
  reach(17);
  // Each file level adds one ATK, so the sum of levels is the expected bonus. Requiring it to be
  // above zero keeps the next two checks from passing with no bonus at all.
  int levels = 0;
  for (const auto& file : collection().getFileList()) levels += file->level;
  EXPECT_GT(levels, 0);
  EXPECT_EQ(collection().getAttributes()["ATK"], 5 + levels);
  EXPECT_EQ(hero("H002").getAttr("ATK"), before + levels);
}

TEST_F(CollectionTest, FavouriteFoodNeedsQualityAndUnlocksSecrets) {
  for (const char* food : {"IM_Food01", "IM_Food02", "IM_Food03", "IM_Food04", "IM_Food05", "IM_Food06"})
    grant(food, 1000);
  const auto brenic = [this]() -> const HeroCollectionState& { return *collection().getHeroState("H002"); };
  const auto giveFood = [&](const char* food) {
    return code(kUnlockFavor, Value::map({{"heroId", "H002"}, {"phaseId", food}}));
  };
  const double before = hero("H002").getAttr("ATK");
  EXPECT_EQ(giveFood("CollectPhase_H002_2_1"), kLocked);
  EXPECT_EQ(giveFood("CollectPhase_H014_1_1"), kBadRequest) << "that is Panko's";
  EXPECT_EQ(giveFood("CollectPhase_H002_1_1"), 0);
  // The first food gives 6 ATK. The other two of this phase add 10 together, which makes the 16
  // checked below.
  EXPECT_EQ(hero("H002").getAttr("ATK"), before + 6);
  EXPECT_EQ(giveFood("CollectPhase_H002_1_1"), kAlreadyDone);
  const char* secret = R"({"heroId": "H002", "secretId": "CollectSecret_H002_1"})";
  // One food of three is not enough: the secret can be claimed only after the whole first phase is
  // done.
  EXPECT_EQ(code(kSecretReward, secret), kConditionMissing);
  giveFood("CollectPhase_H002_1_2");
  EXPECT_FALSE(brenic().getCurPhaseDone());
  giveFood("CollectPhase_H002_1_3");
  EXPECT_TRUE(brenic().getCurPhaseDone());
  EXPECT_EQ(hero("H002").getAttr("ATK"), before + 16);
  EXPECT_TRUE(brenic().canGetSecretReward());
  EXPECT_EQ(code(kSecretReward, secret), 0);
  EXPECT_EQ(code(kSecretReward, secret), kAlreadyDone);
  EXPECT_EQ(code(kUnlockFavor, R"({"heroId": "H028", "phaseId": "CollectPhase_H028_1_1"})"), kHeroNotOwned);
}

TEST_F(CollectionTest, ABirthdayHasOneGiftAYear) {
  const char* brenic = R"({"heroId": "H002"})";
  const auto goTo = [&](int year, int month, int day, int hour) {
    const TimeUtil& time = world().get<TimeUtil>();
    // Moves the clock by the distance from now to the wanted server time, so the dates in this
    // test run forward.
    clock.advance(static_cast<double>(time.remoteTime({year, month, day, hour}) - time.now()));
  };
  // Starting from next year keeps the first jump ahead of the present, whatever date the clock
  // begins with.
  const int year = world().get<TimeUtil>().remoteDate(world().get<TimeUtil>().now()).year + 1;
  goTo(year, 3, 14, 4);
  EXPECT_EQ(code(kBirthdayGift, brenic), kConditionMissing) << "the day begins at five";
  goTo(year, 3, 14, 6);
  EXPECT_EQ(code(kBirthdayGift, brenic), 0);
  EXPECT_EQ(code(kBirthdayGift, brenic), kConditionMissing);
  goTo(year, 3, 15, 4);
  EXPECT_EQ(code(kBirthdayGift, brenic), kConditionMissing);
  goTo(year + 1, 3, 14, 12);
  EXPECT_EQ(code(kBirthdayGift, brenic), 0);

  // This birthday is 31 December, a day that ends only at five in the next morning.
  join("H224");
  // Four in the morning on 1 January still belongs to 31 December of the year before. The gift
  // taken here therefore counts for year + 1, and the one on 31 December of year + 2 is still
  // free.
  goTo(year + 2, 1, 1, 4);
  EXPECT_EQ(code(kBirthdayGift, R"({"heroId": "H224"})"), 0);
  goTo(year + 2, 12, 31, 12);
  EXPECT_EQ(code(kBirthdayGift, R"({"heroId": "H224"})"), 0);
}

TEST_F(CollectionTest, FoodIsExchangedForItsPrice) {
  grant("IR_Gold", 100'000);
  // Read after the grant, so gold the player already had does not disturb the check. Three pieces
  // cost 7500, or 2500 each.
  const std::int64_t gold = held("IR_Gold");
  EXPECT_EQ(code(kExchangeFood, R"({"id": "IM_Food01", "way": 2, "amount": 3})"), 0);
  EXPECT_EQ(held("IM_Food01"), 3);
  EXPECT_EQ(held("IR_Gold"), gold - 7500);
  // A valid exchange that the player cannot pay for is told apart from the malformed ones below,
  // which fail on the item, the way or the amount.
  EXPECT_EQ(code(kExchangeFood, R"({"id": "IM_Food03", "way": 1, "amount": 1})"), kNotEnough);
  for (const char* wrong :
       {R"({"id": "IR_Diamond", "way": 1, "amount": 1})", R"({"id": "IM_Food01", "way": 3, "amount": 1})",
        R"({"id": "IM_Food01", "way": 1, "amount": -1})", R"({"id": "IM_Food01", "way": 0, "amount": 1})"})
    EXPECT_EQ(code(kExchangeFood, wrong), kBadRequest) << wrong;
}

TEST_F(CollectionTest, AMemoryCountsOnce) {
  // The memory has to raise team combat as well as be recorded, so the strength is taken before it
  // is opened.
  const double before = combat();
  EXPECT_EQ(code(kOpenMemory, R"({"memoryId": "CollectMemory_2"})"), 0);
  EXPECT_GT(combat(), before);
  EXPECT_EQ(code(kOpenMemory, R"({"memoryId": "CollectMemory_2"})"), kAlreadyDone);
  EXPECT_EQ(code(kOpenMemory, R"({"memoryId": "nothing"})"), kBadRequest);
}

}  // namespace
}  // namespace qel
