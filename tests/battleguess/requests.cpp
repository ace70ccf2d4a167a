/*
 * Prepares a player with a running activity, three open fights and one that is decided and has a
 * bet on it, and hands this state to HonestRequests together with a request that fits it.
 */
#include "protocol/activity.h"
#include "qel/gameplay/battleguess/model/BattleGuessRecord.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

/// Three fights of tonight, and one of last night.
void prepare(PlayerData& ann) {
  // Times are in milliseconds and relative to the world's clock, so the fights stay ahead or
  // behind whatever the date is.
  const std::int64_t now = ann.world().serverMillis(), day = 86'400'000, hour = 3'600'000;
  Value fights = Value::map();
  struct Fight {
    const char* id;
    std::int64_t time;
    BattleGuessPlayer left, right;
  };
  // These two meet twice, in 2_1 tonight and in 1_1 last night.
  const BattleGuessPlayer tea{"n5_1", "MidnightTea", "P014", "", 0.62, 1.7},
      sugar{"n9_1", "StormySugar", "P002", "", 0.38, 2.15};
  for (const auto& [id, time, left, right] : {Fight{"2_1", now + hour, tea, sugar},
                                              {"2_2",
                                               now + hour,
                                               {"n3_1", "AuntTeapot", "P023", "", 0.45, 1.95},
                                               {"n4_1", "LuckyBalloon", "P007", "", 0.55, 1.8}},
                                              {"2_3",
                                               now + hour,
                                               {"n6_1", "HappyLadle", "P035", "", 0.71, 1.6},
                                               {"n7_1", "QuietFern", "P012", "", 0.29, 2.4}},
                                              {"1_1", now - day, tea, sugar}}) {
    // Only 1_1 lies in the past and gets a winner, its left fighter n5_1. An empty winRid marks a
    // fight that is still to come.
    const BattleGuessRecord fight{.betNumId = id,
                                  .sceneType = "ARENA",
                                  .themeId = {},
                                  .recordTime = time,
                                  .winRid = time < now ? "n5_1" : "",
                                  .attBattlePlayer = left,
                                  .defBattlePlayer = right};
    fights.set(id, writeFields(fight));
  }
  // The activity opened two days ago, so last night's fight falls within its run. The bet of 50
  // coins on that fight was right: betRid and winRid are the same.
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
