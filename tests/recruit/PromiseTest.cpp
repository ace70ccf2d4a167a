// The promise that a hero comes after so many draws counts the draws from all pools of its kind.
#include <gtest/gtest.h>

#include "protocol/develop.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"
#include "server/TestServer.h"
#include "server/features/activity/Activities.h"

namespace qel {
namespace {

class Promise : public TestServer {};

TEST_F(Promise, ChangesWithDrawsFromOtherPoolsOfItsKind) {
  const std::string activity = "player.activities.activityMap.Act_HeroUp";
  change(kAnn, [](PlayerData& data) {
    data.set("player.level", 30);
    data.set("player.createTime", data.world().serverMillis() - 100LL * 86'400'000);
  });
  winCampaign();
  grant("IM_DiamondDraw", 20);
  for (int day = 0; day < 60 && player().at(activity).isNull(); ++day) {
    clock.advance(86'400);
    change(kAnn, [this](PlayerData& data) { server->game().get<Activities>().openAndClose(data); });
  }
  ASSERT_FALSE(player().at(activity).isNull());
  // What players read.
  const auto promise = [this] { return Recruit(player().world()).nextGuarantee("HeroUp_Once").draws; };
  const int whole = promise();
  int before = whole;
  bool changed = false;
  for (int call = 0; call < 5; ++call) {
    ASSERT_EQ(code(protocol::develop::kRecruit, R"({"poolId": "HeroDiamondOnce"})"), 0);
    const int now = promise();
    // A call may bring the hero, or a rarer one. Then the wait begins anew.
    EXPECT_TRUE(now == before - 1 || now == whole) << call << ": " << now;
    changed = changed || now != before;
    before = now;
  }
  EXPECT_TRUE(changed);
}

}  // namespace
}  // namespace qel
