// Giving and taking items, which all features do in the same way.
#include <gtest/gtest.h>

#include "server/core/Goods.h"

#include "TestServer.h"
#include "common/Log.h"
#include "protocol/develop.h"
#include "protocol/mailbox.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "server/core/Mail.h"

namespace qel {
namespace {

using namespace protocol::mailbox;

class GoodsTest : public TestServer {
 protected:
  GoodsTest() { ask(kRequestPlayerInfo); }
  // Returns the entries that give reports as given, which can be fewer or smaller than those asked
  // for.
  Value get(std::string_view rewards, double factor = 1) {
    Value given;
    change(kAnn, [&](PlayerData& data) { given = give(data, json(rewards), factor); });
    return given;
  }
};

TEST_F(GoodsTest, BoughtDiamondsRaiseTheVipLevelWhichRaisesRewards) {
  const std::int64_t before = held("IR_Diamond");
  // Bought so far after each step: 59, 60, 479, 480 and 1620. The levels at 60 and 480 are each
  // approached from one diamond below.
  const struct { int bought, level; } steps[] = {{59, 0}, {1, 1}, {419, 1}, {1, 2}, {1140, 3}};
  std::int64_t sum = 0;
  for (const auto& step : steps) {
    grant("IR_DiamondVIP", step.bought);
    EXPECT_EQ(held("IR_Diamond"), before + (sum += step.bought));
    EXPECT_EQ(player().at("player.vipLevel").integer(), step.level) << sum;
  }
  change(kAnn, [](PlayerData& data) { giveReward(data, "Task_Box_100"); });
  EXPECT_EQ(held("IR_Diamond"), before + sum + 13);

  change(kAnn, [](PlayerData& data) { data.set("player.vipLevel", 5); });
  grant("IR_DiamondVIP", 1);
  EXPECT_EQ(player().at("player.vipLevel").integer(), 5) << "nobody sinks by buying";
}

TEST_F(GoodsTest, NewHeroesJoinTheMainTeamUnlessThePlayerHasLeftHeroesOut) {
  const auto stands = [this](const char* hero) {
    return player().world().get<TeamBook>().activeTeam(TeamType::kMain).isInTeam(hero);
  };
  get(R"([{"type": 3, "code": "H002", "amount": 1}, {"type": 3, "code": "H009", "amount": 1}])");
  EXPECT_TRUE(stands("H014") && stands("H002") && stands("H009"));
  // Ann now owns H002 and H009, but only H014 is in her team. That shows that she left heroes out,
  // so H007 stays outside although places are free.
  change(kAnn, [](PlayerData& data) { data.set("player.teams.MAIN", json(R"({"waves": [{"1": "H014"}]})")); });
  get(R"([{"type": 3, "code": "H007", "amount": 1}])");
  EXPECT_FALSE(stands("H007"));
}

TEST_F(GoodsTest, AnUnknownKindOfRewardIsLoggedAndNotGiven) {
  std::string told;
  // The sink refers to a local string, so it is taken away again before the first ASSERT, which
  // could leave the test early and let a later log line write to a dead string.
  Log::setSink([&told](auto, auto, std::string_view line) { told += line; });
  const Value given = get(R"([{"type": 99, "code": "The_Moon", "amount": 1}, {"code": "IR_Gold", "amount": 5}])");
  Log::setSink({});
  ASSERT_EQ(given.size(), 1u);
  EXPECT_EQ(given.at(0)["code"].text(), "IR_Gold");
  EXPECT_EQ(held("The_Moon"), 0);
  EXPECT_NE(told.find("The_Moon"), std::string::npos);
}

TEST_F(GoodsTest, ASecondSoulBecomesPieces) {
  const Value given = get(R"([{"type": 15, "code": "1001", "amount": 1}, {"type": 15, "code": "1001", "amount": 1}])");
  EXPECT_EQ(player().at("player.develop.souls.1001.level").integer(), 1);
  // The second soul turns into 10 pieces and the level stays 1. Its entry in the answer names the
  // pieces in targetItemId, which the entry of a new soul lacks.
  EXPECT_EQ(held("IM_FSoul1001"), 10);
  ASSERT_EQ(given.size(), 2u);
  EXPECT_EQ(given.at(0)["code"].text(), "1001") << "a new one is among the rewards, too";
  EXPECT_FALSE(given.at(0).has("targetItemId"));
  EXPECT_EQ(given.at(1)["targetItemId"].text(), "IM_FSoul1001");
}

TEST_F(GoodsTest, AnItemHasALimitAndAGiftNeverLowersItsAmount) {
  constexpr const char* kFive = R"([{"type": 2, "code": "IM_CocoaExp", "amount": 5}])";
  const auto hold = [this](std::int64_t count) {
    change(kAnn, [&](PlayerData& data) { data.set("player.bag.IM_CocoaExp.count", count); });
  };
  // Two below the limit of 2,000,000,000, so only two of the five items fit. Once the bag is full,
  // the entry is left out of the answer altogether.
  hold(1'999'999'998);
  EXPECT_EQ(get(kFive).at(0)["amount"].integer(), 2) << "nobody is told of more than has arrived";
  EXPECT_EQ(held("IM_CocoaExp"), 2'000'000'000);
  EXPECT_EQ(get(kFive).size(), 0u);
  // An amount already above the limit, here by 9, has to stay. Cutting the sum down to the limit
  // would take those 9 away.
  hold(2'000'000'009);
  get(kFive);
  EXPECT_EQ(held("IM_CocoaExp"), 2'000'000'009);
}

TEST_F(GoodsTest, RewardsAreRoundedDownAndAPriceIsPaidWholeOrNotAtAll) {
  const std::int64_t gold = held("IR_Gold");
  get(R"([{"type": 2, "code": "IR_Gold", "amount": 15}, {"type": 2, "code": "IR_Gold", "amount": -15}])", 1.5);
  // 15 times 1.5 is 22.5, rounded down to 22. The entry of -15 takes nothing away; otherwise the
  // gain would vanish.
  EXPECT_EQ(held("IR_Gold"), gold + 22);
  change(kAnn, [&](PlayerData& data) {
    // Ann holds gold + 22, and the two prices come to gold + 23. So spend has to add up prices for
    // the same item, and must not take the first when the second fails.
    EXPECT_EQ(spend(data, {{"IR_Gold", gold + 12}, {"IR_Gold", 11}}), protocol::develop::kNotEnough)
        << "each alone could be paid";
  });
  EXPECT_EQ(held("IR_Gold"), gold + 22);
}

TEST_F(GoodsTest, HeroesUseTheirPoolOfExperienceWhenThePlayerGainsLevels) {
  ask(protocol::develop::kAutoEmbattle, R"({"teamId": "MAIN"})");
  constexpr std::int64_t kPool = 100000;
  change(kAnn, [](PlayerData& data) { data.set(protocol::develop::heroPath("H002", "expPool"), kPool); });
  double levels = 0;
  server->game().onDeed([&](PlayerData&, const Deed& deed) {
    if (deed.kind == DeedKind::kHeroLevel) levels += deed.times;
  });
  grant("IR_Exp", 6 + 6);
  EXPECT_EQ(levels, 2) << "for the day's quest";
  const Hero& grown = hero("H002");
  EXPECT_EQ(grown.getLevel(), 3);
  const HeroGrowth growth(world());
  // The hero climbs from level 1 to 3, so exactly the cost of levels 1 and 2 is gone. The rest is
  // split between hero and pool, and the hero's own share must be less than the next level costs.
  EXPECT_EQ(grown.getExp() + grown.getExpPool(), kPool - growth.needExp(1) - growth.needExp(2)) << "nothing is lost";
  EXPECT_LT(grown.getExp(), growth.needExp(3));
}

TEST_F(GoodsTest, RewardsOfAMailMayBringAnotherMail) {
  // The rewards below raise the player's level and this listener answers with a letter, so the
  // list of mails grows in the course of the request that pays out from it.
  server->game().onDeed([](PlayerData& data, const Deed& deed) {
    if (deed.kind == DeedKind::kPlayerLevel) sendMail(data, "Mail_Arena");
  });
  const auto mails = [this] { return ask(kAllMails)["data"]["mails"]; };
  const Value levelUp = Value::list({rewardEntry("IR_Exp", 1000)});
  for (const int opcode : {kMailRewards.opcode, kAllMailRewards.opcode}) {
    change(kAnn, [&](PlayerData& data) { sendMail(data, "Mail_Arena", {}, levelUp); });
    const Value before = mails(), id = before.at(0)["id"];
    EXPECT_EQ(code(opcode, Value::map({{"mailId", id}, {"mailIds", Value::list({id})}})), 0);
    EXPECT_EQ(mails().size(), before.size() + 1) << opcode;
    // The new letter takes the first place, so the paid one has moved to index 1, where it must
    // still be marked as received.
    EXPECT_TRUE(mails().at(1)["isReceived"].present()) << opcode;
  }
}

TEST_F(GoodsTest, ARefusalTellsWhatIsMissing) {
  const Value refused = ask(protocol::develop::kChangePlayerName, R"({"nickname": "TarvikII"})");
  ASSERT_EQ(refused["resCode"].integer(), protocol::develop::kLocked);
  EXPECT_EQ(refused["reason"].text(), SystemKeeper(world()).isUnlock("ChangeName").tip);
  winCampaign();
  EXPECT_TRUE(ask(protocol::develop::kChangePlayerName, R"({"nickname": "TarvikII"})")["reason"].isNull());
  change(kAnn, [](PlayerData& data) { spend(data, {{"IR_Diamond", data.world().get<Bag>().count("IR_Diamond")}}); });
  const Value short_ = ask(protocol::develop::kChangePlayerName, R"({"nickname": "TarvikIII"})");
  ASSERT_EQ(short_["resCode"].integer(), protocol::develop::kNotEnough);
  EXPECT_EQ(short_["reason"].text(), "You need more of this: Prisms.");
}

}  // namespace
}  // namespace qel
