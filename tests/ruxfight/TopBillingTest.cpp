#include "common/Fields.h"
#include "legs/TimeUtil.h"
#include "protocol/ruxfight.h"
#include "qel/gameplay/ruxfight/model/RuxFight.h"
#include "server/TestServer.h"

namespace qel {
namespace {

using namespace protocol::ruxfight;

/// Ann and Bob on a day of their own, from noon on.
class TopBillingTest : public TestServer {
 protected:
  TopBillingTest() {
    for (const std::string& who : {std::string(kAnn), std::string(kBob)}) {
      change(who, [](PlayerData& data) {
        data.set("player.level", 40);
        for (const char* hero : {"H002", "H007", "H008", "H009", "H011", "H012"})
          give(data, Value::list({Value::map({{"type", 3}, {"code", hero}, {"amount", 1}})}));
      });
    }
    until("12:00:00");
  }
  /// Lets the clock run up to that time of the day, or of the next one.
  void until(std::string_view time) {
    const std::int64_t day = TimeUtil::kDaySeconds, at = TimeUtil::getSecByString(time);
    const std::int64_t now = world().get<TimeUtil>().now() + world().get<TimeUtil>().getRemoteZoneDiff();
    clock.advance(static_cast<double>(((at - now) % day + day) % day));
    for (int i = 0; i < 3; ++i) server->poll();
  }
  std::int64_t letters(const std::string& who = kAnn) { return std::as_const(player(who)).secret("mails.last").integer(); }
  RuxFight::State state(const std::string& who = kAnn) { return readFields<RuxFight::State>(ask(kEnter, "{}", who)["data"]); }
};

TEST_F(TopBillingTest, AnEveningFromTheListToTheLetters) {
  EXPECT_EQ(state().status, RuxStatus::kApply);
  EXPECT_EQ(code(kApply, "{}"), 0);
  EXPECT_EQ(code(kApply, "{}"), kListClosed) << "nobody stands on it twice";
  EXPECT_EQ(code(kRoundBoxReward, R"({"round": 1})"), 20001);
  EXPECT_EQ(state().myStatus, RuxMyStatus::kApply);

  until("18:31:00");
  EXPECT_EQ(code(kApply, "{}", kBob), kListClosed);
  RuxFight::State now = state();
  EXPECT_EQ(now.round, 1);
  EXPECT_EQ(now.status, RuxStatus::kApply) << "bets are still open";
  EXPECT_FALSE(now.rivals["1"].rivalRid.empty());
  EXPECT_FALSE(now.rivals["1"].rival.heroes.empty()) << "one sees whom one meets";
  EXPECT_EQ(now.rivals["1"].result, -1);

  until("19:00:30");
  now = state();
  EXPECT_EQ(now.status, RuxStatus::kFrist);
  EXPECT_EQ(now.rivals["1"].result, -1) << "still on stage";
  EXPECT_EQ(code(kBattleRecord, Value::map({{"reportId", now.rivals["1"].reportKey}})), 0);

  until("19:01:00");
  now = state();
  EXPECT_EQ(now.round, 2);
  ASSERT_NE(now.rivals["1"].result, -1);
  EXPECT_EQ(now.rivals["1"].rewardState, now.rivals["1"].result == 1 ? 2 : 1);
  EXPECT_NE(now.rivals["1"].rivalRid, now.rivals["2"].rivalRid);
  const std::int64_t before = held("IR_RUX");
  EXPECT_EQ(code(kRoundBoxReward, R"({"round": 1})"), 0);
  EXPECT_EQ(held("IR_RUX") - before, now.rivals["1"].result == 1 ? 35 : 20);
  EXPECT_EQ(code(kRoundBoxReward, R"({"round": 1})"), 20001) << "an empty box";

  until("19:29:00");
  now = state();
  EXPECT_EQ(now.status, RuxStatus::kFinal);
  EXPECT_EQ(now.topEight.size(), 8u);
  EXPECT_EQ(now.finalMatchTree.size(), 4u);
  std::set<std::string> rivals;
  for (int round = 1; round <= 10; ++round) rivals.insert(now.rivals[std::to_string(round)].rivalRid);
  EXPECT_EQ(rivals.size(), 10u) << "nobody twice";

  std::int64_t mail = letters();
  until("19:44:00");
  now = state();
  EXPECT_EQ(now.status, RuxStatus::kShow);
  EXPECT_EQ(now.round, RuxFightPlan::kOver);
  ASSERT_EQ(now.top3.size(), 3u);
  EXPECT_EQ(now.top3[0].heroes.size(), 3u);
  const RuxMatch& last = now.finalMatchTree["7"];
  EXPECT_EQ(now.top3[0].rid, last.atkWin == 1 ? last.atkRid : last.defRid);
  EXPECT_GT(now.place, 0);
  EXPECT_EQ(letters(), mail + 1) << "for the place";

  mail = letters();
  until("05:01:00");
  now = state();
  EXPECT_EQ(now.status, RuxStatus::kNotOpen);
  EXPECT_EQ(now.myStatus, RuxMyStatus::kNone);
  EXPECT_EQ(now.top3.size(), 3u) << "last night's are on show";
  EXPECT_GT(letters(), mail) << "boxes that nobody opened";
}

}  // namespace
}  // namespace qel
