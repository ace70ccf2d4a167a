/*
 * Checks how maps of unlock conditions are judged against one prepared player. Each case is JSON
 * text that holds parses and passes to a new SystemKeeper; the first list must be reached and the
 * second must not.
 */
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

#include <gtest/gtest.h>

#include "DevelopWorld.h"

namespace qel {
namespace {

TEST(SystemKeeper, TestsNumbersRangesAndDays) {
  DevelopWorld player;
  player.clock.advance(400 * 86400);
  // The account is seven days old, so REGISTER 7 holds and 8 does not. In the same way vipExp 990
  // is enough for PAY 99 but not for 100.
  const std::int64_t begun = player.world.serverMillis() - std::int64_t{7} * 86400 * 1000;
  player.change(R"({"level": 20, "vipExp": 990, "vipLevel": 2, "createTime": )" + std::to_string(begun) +
                R"(, "develop": {"heroes": {"H002": {"level": 5, "star": 3, "quality": 30}}}})");
  const auto holds = [&](const char* condition) {
    return SystemKeeper(player.world).isConditionReached(DevelopWorld::json(condition)).reached;
  };
  for (const char* reached :
       {"{}", R"({"LEVEL": 20})", R"({"LEVEL": [20, 199], "REGISTER": [7, 9999]})", R"({"VIP": 2, "PAY": 99})",
        R"({"HEROID": "H002", "QUALITY": 30, "STAR": 3})", R"({"REGISTER": 7})"})
    EXPECT_TRUE(holds(reached)) << reached;
  // One failed part is enough: LEVEL 1 is met, but the player has no H014. An unknown key such as
  // MOON counts as not reached.
  for (const char* missing : {R"({"LEVEL": 21})", R"({"LEVEL": [1, 19]})", R"({"REGISTER": 8})", R"({"PAY": 100})",
                              R"({"LEVEL": 1, "HEROID": "H014"})", R"({"STAR": 4})", R"({"MOON": 1})"})
    EXPECT_FALSE(holds(missing)) << missing;
  EXPECT_EQ(SystemKeeper(player.world).isConditionReached(DevelopWorld::json(R"({"LEVEL": [25, 99]})")).tip,
            "Reach level 25");
}

}  // namespace
}  // namespace qel
