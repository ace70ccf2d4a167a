#include "protocol/activity.h"
#include "qel/gameplay/battleguess/model/BattleGuessRecord.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

/// An evening with three fights, and one from last night.
void prepare(PlayerData& ann) {
  const std::int64_t now = ann.world().serverMillis(), day = 86'400'000, hour = 3'600'000;
  Value fights = Value::map();
  using Side = BattleGuessPlayer;
  const Side tea{"n5_1", "MidnightTea", "P014", "", 0.62, 1.7}, sugar{"n9_1", "StormySugar", "P002", "", 0.38, 2.15};
  for (const BattleGuessRecord& fight : {
           BattleGuessRecord{"2_1", "ARENA", {}, now + hour, "", tea, sugar},
           {"2_2",
            "CLUB_ARENA",
            {},
            now + hour,
            "",
            {"n2_1", "DrBun", "P011", "", 0.5, 1.9},
            {"n3_1", "MrsBell", "P024", "", 0.5, 1.9}},
           {"2_3",
            "RUX",
            {},
            now + hour,
            "",
            {"n4_1", "OldLadle", "P012", "", 0.3, 2.6},
            {"n6_1", "WildMouse", "P046", "", 0.7, 1.5}},
           {"1_1", "ARENA", {}, now - day, "n5_1", tea, sugar},
       })
    fights.set(fight.betNumId, writeFields(fight));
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
