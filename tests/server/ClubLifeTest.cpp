// What members of a club do: open packs of gems, train heroes, and complete the club's weekly tasks.
#include <gtest/gtest.h>

#include "ClubLife.h"
#include "protocol/activity.h"
#include "qel/gameplay/club/model/ClubTolvek.h"
#include "qel/gameplay/develop/model/hero/Reborn.h"
#include "support/Calendar.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;

// Goes through the gem packs in order: five new packs a day, one free reopening, then a paid one,
// and the finish that pays ribbons. The refusals depend on what the steps before them have used
// up.
TEST_F(ClubLife, APackOpenedAgainKeepsItsBetterGems) {
  const auto sum = [](const Value& pack) {
    std::int64_t sum = 0;
    for (const Value& gem : pack["gems"].items()) sum += gem.integer();
    return sum;
  };
  for (int pack = 0; pack < 5; ++pack) ASSERT_EQ(code(kOpenNewPack, "{}"), 0);
  EXPECT_EQ(code(kOpenNewPack, "{}"), codes::kNoTimesLeft);
  // The request counts packs from 1 and the stored list from 0, so `index` 2 is `packs.at(1)`.
  // Each gem is compared with the one at its own place, which is stricter than comparing sums.
  const Value before = player().at("player.playerClub.playerTVInfo.packs").at(1);
  const Value after = ask(kReopenPack, R"({"index": 2})")["data"];
  for (std::size_t i = 0; i < 5; ++i) EXPECT_GE(after["gems"].at(i).integer(), before["gems"].at(i).integer());
  EXPECT_GE(sum(after), sum(before));
  // Taken after the free reopening, so that just the second one shows: it costs 20 diamonds and
  // lowers the remaining count by one.
  const std::int64_t prisms = held("IR_Diamond");
  const int left = ClubTolvek(world(kAnn)).getLeaveDiamondReopenCount();
  EXPECT_EQ(code(kReopenPack, R"({"index": 2})"), 0);
  EXPECT_EQ(held("IR_Diamond"), prisms - 20) << "only the first one is free";
  EXPECT_EQ(ClubTolvek(world(kAnn)).getLeaveDiamondReopenCount(), left - 1);

  const std::int64_t ribbons = held("IR_Club");
  EXPECT_EQ(code(kTolvekFinish, "{}"), 0);
  EXPECT_GT(held("IR_Club"), ribbons);
  EXPECT_EQ(code(kTolvekFinish, "{}"), codes::kAlreadyDone);
  EXPECT_EQ(code(kOpenNewPack, "{}"), codes::kNoTimesLeft);

  // Two days are compared. The first ended with `kTolvekFinish`, so no letter comes; on the
  // second, five packs are opened and nothing is finished, so the next day brings one.
  pass(1);
  EXPECT_EQ(lettersOf("Mail_TolVek"), 0) << "she had it all";
  for (int pack = 0; pack < 5; ++pack) ASSERT_EQ(code(kOpenNewPack, "{}"), 0);
  pass(1);
  EXPECT_EQ(lettersOf("Mail_TolVek"), 1) << "what was forgotten";
}

TEST_F(ClubLife, HeroesInTrainingEarnExpWithTime) {
  // Level and exp are joined into one number that can be compared across a level-up: level 61 with
  // 0 exp gives 61,000,000 and beats level 60 with 500, which gives 60,000,500.
  const auto exp = [this] { return hero("H002").getLevel() * 1'000'000 + hero("H002").getExp(); };
  const auto before = exp();
  EXPECT_EQ(code(kChangeTrainTeam, R"({"spot": 1, "heroId": "H002"})"), 0);
  EXPECT_EQ(code(kChangeTrainTeam, R"({"spot": 2, "heroId": "H002"})"), codes::kAlreadyDone);
  EXPECT_EQ(code(kChangeTrainTeam, R"({"spot": 3, "heroId": "H012"})"), codes::kBadRequest) << "not bought";
  EXPECT_EQ(code(kBoostPlayer, Value::map({{"rid", kAnn}}), kBob), 0);
  EXPECT_EQ(code(kBoostPlayer, Value::map({{"rid", kAnn}}), kBob), codes::kAlreadyDone);
  // One cheer gives 90 exp at once, without the clock moving. Bob can't cheer Ann twice, so the
  // second 90 must come from another member, and Cat has to join first.
  EXPECT_EQ(ask(kTrainInfo)["data"]["training"]["spots"].at(0)["exp"].integer(), 90) << "a cheer is half an hour";
  EXPECT_EQ(code(kBoostPlayer, Value::map({{"rid", kCat}}), kBob), codes::kBadRequest) << "she isn't in the Club";
  join(club, kCat);
  EXPECT_EQ(code(kBoostPlayer, Value::map({{"rid", kAnn}}), kCat), 0);
  EXPECT_EQ(ask(kTrainInfo)["data"]["training"]["spots"].at(0)["exp"].integer(), 180) << "and each one counts";
  clock.advance(3600);
  EXPECT_GE(ask(kTrainInfo)["data"]["training"]["spots"].at(0)["exp"].integer(), 270);
  EXPECT_EQ(code(kLeaveTrain, R"({"spot": 1})"), 0);
  const auto after = exp();
  EXPECT_GT(after, before);
  EXPECT_EQ(code(kLeaveTrain, R"({"spot": 1})"), codes::kBadRequest);
  EXPECT_EQ(exp(), after);

  EXPECT_EQ(code(kChangeTrainTeam, R"({"spot": 1, "heroId": "H002"})"), 0);
  clock.advance(3600);
  EXPECT_EQ(code(kChangeTrainTeam, R"({"spot": 1, "heroId": "H012"})"), 0);
  EXPECT_GT(exp(), after) << "who makes room for another takes it along";

  EXPECT_EQ(code(kChangeTrainTeam, R"({"spot": 2, "heroId": "H002"})"), 0);
  const auto known = exp();
  clock.advance(3600);
  EXPECT_EQ(code(kQuitClub, "{}"), 0);
  EXPECT_GT(exp(), known) << "and whoever leaves the Club takes it from every dummy";
}

// Resetting a hero must give back in items what training and exp items have put in. Two sums are
// compared: `known` counts the exp in the hero, `back` the exp in the items that `Reborn` would
// return.
TEST_F(ClubLife, AHeroResetReturnsTheExpOfTraining) {
  const auto level = [](int now) { return Value::map({{"level", now}, {"exp", 0}, {"expPool", 0}}); };
  winCampaign();
  change(kAnn, [&](PlayerData& data) { data.set(codes::heroPath("H002"), level(20)); });
  const HeroGrowth growth(world());
  // Adds the exp in the pool and in the current level to the cost of the levels below. A hero at
  // level 3 counts as exp + pool + `needExp(1)` + `needExp(2)`; without those costs a level-up
  // would look like a loss.
  const auto known = [&] {
    std::int64_t exp = hero("H002").getExp() + hero("H002").getExpPool();
    for (int each = 1; each < hero("H002").getLevel(); ++each) exp += growth.needExp(each);
    return exp;
  };
  const auto back = [&] {
    std::int64_t exp = 0;
    for (const Amount& cocoa : Reborn(world()).rewards(hero("H002"), HeroRebornType::kHeroExp))
      exp += cocoa.amount * world().config().getDataByNameIdAndKey("Item", cocoa.id, "Exp").integer();
    return exp;
  };
  grant("IM_Cocoa2", 1);
  const auto cup = R"({"heroId": "H002", "items": [{"itemId": "IM_Cocoa2", "amount": 1}]})";
  ASSERT_EQ(code(codes::kUseCommonExpItems, cup), 0);
  const std::int64_t before = known();
  // Each training is so short that its exp is less than one exp item gives.
  for (int lesson = 0; lesson < 20; ++lesson) {
    ASSERT_EQ(code(kChangeTrainTeam, R"({"spot": 1, "heroId": "H002"})"), 0);
    // 2000 seconds are 33 minutes and 20 seconds. Twenty lessons make 40,000 seconds, a little
    // over eleven hours, and each is paid out on its own, so remainders lost each time would add
    // up.
    clock.advance(2000);
    ASSERT_EQ(code(kLeaveTrain, R"({"spot": 1})"), 0);
  }
  EXPECT_GT(known(), before + 200);
  EXPECT_NEAR(static_cast<double>(back()), static_cast<double>(known()), 50);
}

// Claims go through `kDoActivity`: with a `taskId` for one task, without it for whatever is
// complete. Progress belongs to the club, but each member takes the reward once for himself.
TEST_F(ClubLife, EveryMemberGetsTheRewardsOfTheClubsWeeklyTasks) {
  const std::string activity = "player.activities.activityMap.Act_ClubBonus";
  for (int day = 0; day < 15 && player().at(activity).isNull(); ++day) pass(1);
  ASSERT_FALSE(player().at(activity).isNull()) << "every other week";
  ask(kRequestPlayerInfo, "{}", kBob);
  const Value claim = json(R"({"activityId": "Act_ClubBonus", "param": {"doActivityType": 101,
                               "taskId": "ClubBonus_1"}})");
  // Ann's 3 donations and 14 times 4 from neighbours make 59, one short of the target of 60. The
  // claim fails at first, and Bob's single donation further down completes the task.
  editClub([this](Club& club) {
    club.week = {{ClubDeed::kDonate, {{kAnn, 3}}}};
    for (int i = 1; i <= 14; ++i) club.week[ClubDeed::kDonate][server->game().get<Neighbours>().roleId(i)] = 4;
  });
  EXPECT_NE(code(protocol::activity::kDoActivity, claim), 0);
  EXPECT_EQ(player().at(activity + ".taskList.ClubBonus_1.contributions.0.times").integer(), 3)
      << "neighbours crowd nobody out";
  const Value bar = player().at(activity + ".taskList.ClubBonus_1");
  std::int64_t named = 0;
  for (const Value& one : bar["contributions"].items()) named += one["times"].integer();
  EXPECT_EQ(named, bar["taskValues"]["0"]["currentValue"].integer()) << "whoever adds up gets the same";
  grant("IR_Gold", 3000, kBob);
  EXPECT_EQ(code(kDonate, R"({"techId": "ClubTech_House", "pointId": "Club_Contribute_1",
                              "donation": "ClubDonation_1"})",
                 kBob),
            0);
  for (const char* who : {kAnn, kBob}) {
    const std::int64_t ribbons = held("IR_Club", who);
    EXPECT_EQ(code(protocol::activity::kDoActivity, claim, who), 0);
    EXPECT_EQ(held("IR_Club", who), ribbons + 40);
    EXPECT_EQ(code(protocol::activity::kDoActivity, claim, who), codes::kAlreadyDone);
  }
  // The whole week is replaced, so the finished donation task no longer plays a part. Two other
  // deeds are recorded now, and one request without `taskId` takes all that they have earned, at
  // least 60 + 100 ribbons.
  editClub([](Club& club) { club.week = {{ClubDeed::kOrange, {{kAnn, 10}}}, {ClubDeed::kPass, {{kAnn, 2}}}}; });
  const Value all = json(R"({"activityId": "Act_ClubBonus", "param": {"doActivityType": 101}})");
  const std::int64_t ribbons = held("IR_Club");
  EXPECT_EQ(code(protocol::activity::kDoActivity, all), 0);
  EXPECT_GE(held("IR_Club"), ribbons + 60 + 100) << "and what their stars have brought";
  EXPECT_EQ(code(protocol::activity::kDoActivity, all), codes::kConditionMissing);
  ask(kRequestPlayerInfo, "{}", kCat);
  EXPECT_EQ(player(kCat).at(activity + ".taskList.ClubBonus_1.taskValues.0.targetValue").integer(), 60)
      << "who is in none sees what a Club could do";
}

TEST_F(ClubLife, WeeklyTaskRewardsAreMailedToMembersWhoStayAway) {
  const std::string activity = "player.activities.activityMap.Act_ClubBonus";
  for (int day = 0; day < 15 && player().at(activity).isNull(); ++day) pass(1);
  ask(kRequestPlayerInfo, "{}", kBob);
  ASSERT_FALSE(player(kBob).at(activity).isNull());
  // Ann alone reaches the target of 60 for the club. Bob never claims his share, so it has to come
  // by mail.
  editClub([](Club& club) { club.week = {{ClubDeed::kDonate, {{kAnn, 60}}}}; });
  for (int week = 0; week < 5; ++week) pass(7);
  ask(kRequestPlayerInfo, "{}", kBob);
  const std::string posted = writeJson(player(kBob).secret("mails"));
  EXPECT_NE(posted.find("Act_ClubBonus"), std::string::npos) << posted;
}

TEST_F(ClubLife, RemovedMembersGetTheWeeklyTaskRewardsByMail) {
  const std::string activity = "player.activities.activityMap.Act_ClubBonus";
  for (int day = 0; day < 15 && player().at(activity).isNull(); ++day) pass(1);
  ask(kRequestPlayerInfo, "{}", kBob);
  editClub([](Club& club) { club.week = {{ClubDeed::kDonate, {{kAnn, 60}}}}; });
  // Bob loses his place while a finished task is still unclaimed. The letter must name the
  // activity and carry at least one reward; an empty one would not do.
  ASSERT_EQ(code(kKickOut, Value::map({{"rid", kBob}})), 0);
  const Value all = letters(kBob);
  EXPECT_TRUE(std::ranges::any_of(all.items(), [](const Value& letter) {
    return letter["customData"]["activityId"].view() == "Act_ClubBonus" && letter["rewards"].size() > 0;
  })) << writeJson(all);
}

TEST_F(ClubLife, WeeklyTaskRewardsAreNotMailedOnceTheyAreTaken) {
  const std::string activity = "player.activities.activityMap.Act_ClubBonus";
  for (int day = 0; day < 15 && player().at(activity).isNull(); ++day) pass(1);
  ask(kRequestPlayerInfo, "{}", kBob);
  editClub([](Club& club) { club.week = {{ClubDeed::kDonate, {{kAnn, 60}}}}; });
  const char* claim = R"({"activityId": "Act_ClubBonus", "param": {"doActivityType": 101, "taskId": "ClubBonus_1"}})";
  ASSERT_EQ(code(protocol::activity::kDoActivity, claim), 0);
  pass(7);
  // Gives the amount of the first reward in the first letter about the activity, or 0 without one.
  // Comparing Bob with Ann leaves out what both get alike: the difference is the 40 that she has
  // already taken.
  const auto posted = [this](const char* who) {
    ask(kRequestPlayerInfo, "{}", who);
    const Value all = letters(who);
    for (const Value& letter : all.items())
      if (letter["customData"]["activityId"].view() == "Act_ClubBonus")
        return letter["rewards"].at(0)["amount"].integer();
    return std::int64_t{0};
  };
  EXPECT_EQ(posted(kBob), posted(kAnn) + 40);
  // The date goes back a week, to when the task could still be claimed. Bob's reward was sent by
  // letter, so his claim has to count as used.
  shiftDate(clock, -7 * 86400);
  ask(kRequestPlayerInfo, "{}", kBob);
  EXPECT_EQ(code(protocol::activity::kDoActivity, claim, kBob), codes::kAlreadyDone) << "it has gone by letter";
}

TEST_F(ClubLife, TimeTeachesForTwelveHoursAtMostAndCheersAlways) {
  const auto spot = [this](const char* field) {
    return ask(kTrainInfo)["data"]["training"]["spots"].at(0)[field].integer();
  };
  ASSERT_EQ(code(kChangeTrainTeam, R"({"spot": 1, "heroId": "H002"})"), 0);
  EXPECT_EQ(code(kBoostPlayer, Value::map({{"rid", kAnn}}), kBob), 0);
  EXPECT_EQ(spot("minutes"), 0) << "the bar tells when time has taught all";
  // Three days are far more than the twelve hours that count, so `learnt` is already the most that
  // time can bring. The next hour adds nothing, but Bob's cheer on a new day still adds its 90.
  pass(3);
  const std::int64_t learnt = spot("exp");
  clock.advance(3600);
  EXPECT_EQ(spot("exp"), learnt);
  EXPECT_EQ(spot("minutes"), 12 * 60);
  EXPECT_EQ(code(kBoostPlayer, Value::map({{"rid", kAnn}}), kBob), 0);
  EXPECT_EQ(spot("exp"), learnt + 90) << "half an hour";
}

TEST_F(ClubLife, EachMemberCanCheerFourTimesADay) {
  const auto cheers = [this] { return ask(kTrainInfo)["data"]["training"]["cheers"].integer(); };
  const std::int64_t before = cheers();
  EXPECT_EQ(code(kAutoBoostAll, "{}"), 0);
  EXPECT_EQ(cheers(), before + 4);
  EXPECT_EQ(code(kAutoBoostOnce, "{}"), codes::kNoTimesLeft);
  EXPECT_EQ(cheers(), before + 4);
}

TEST_F(ClubLife, EachFurtherTrainingSpotCostsMore) {
  grant("IR_Diamond", 1000);
  // The prices double and add up to 750 of the 1000 diamonds granted. The fifth request fails with
  // money left, so the refusal comes from the number of spots.
  for (const int price : {50, 100, 200, 400}) {
    const std::int64_t prisms = held("IR_Diamond");
    EXPECT_EQ(code(kBuyTrainSpot, "{}"), 0);
    EXPECT_EQ(held("IR_Diamond"), prisms - price);
  }
  EXPECT_EQ(code(kBuyTrainSpot, "{}"), codes::kLevelLimit);
}

}  // namespace
}  // namespace qel
