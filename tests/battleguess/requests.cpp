#include "protocol/activity.h"
#include "qel/gameplay/battleguess/model/BattleGuessRecord.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

/// An evening with three fights, and one from last night.
void prepare(PlayerData& ann) {
  const std::int64_t now = ann.world().serverMillis(), day = 86'400'000, hour = 3'600'000;
  Value fights = Value::map();
  for (const auto& [id, time] :
       {std::pair("2_1", now + hour), {"2_2", now + hour}, {"2_3", now + hour}, {"1_1", now - day}}) {
    const BattleGuessRecord fight{.betNumId = id,
                                  .sceneType = "ARENA",
                                  .themeId = {},
                                  .recordTime = time,
                                  .winRid = time < now ? "n5_1" : "",
                                  .attBattlePlayer = {"n5_1", "MidnightTea", "P014", "", 0.62, 1.7},
                                  .defBattlePlayer = {"n9_1", "StormySugar", "P002", "", 0.38, 2.15}};
    fights.set(id, writeFields(fight));
  }
  ann.set("player.activities.activityMap.Act_Bet",
          Value::map({{"timeStamp", Value::map({{"openTs", now - 2 * day}, {"finishTs", now + 3 * day}})},
                      {"fights", fights},
                      {"bets", json(R"({"1_1": {"betRid": "n5_1", "winRid": "n5_1", "coins": 50}})")}}));
}

const HonestRequests kRequests(
    {
        {protocol::activity::kDoActivity,
         R"({"activityId": "Act_Bet", "childId": "", "param": {"doActivityType": 103}})"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
