/*
 * Hands sample bodies for the ruxfight requests to a single HonestRequests object, with playRounds
 * as its screens hook, which puts player 1_1 into the fifth round of the plan.
 */
#include "protocol/ruxfight.h"

#include "server/features/ruxfight/RuxFightHost.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::ruxfight;

/// Ann takes part tonight, and four rounds are over.
void playRounds(Server& server) {
  auto& host = server.get<RuxFightHost>();
  PlayerData& ann = *server.player("1_1");
  // The day is restarted before Ann applies, so that her application belongs to the new day. The
  // move comes last: the start of round 5 is the moment when rounds 1 to 4 are behind her.
  host.restartDay(ann);
  host.apply(ann);
  host.moveTo(ann, host.plan().timesOf(5).startTime);
}

// Entries without kRefused leave that field at its default.
const HonestRequests kRequests(
    {
        {kEnter, "{}"},
        {kRefreshCurrVsInfo, "{}"},
        {kRefreshTourInfo, "{}"},
        {kApply, "{}", kRefused},
        {kTeamUp, R"({"form": {"1": ["H002"]}})", kRefused},
        {kAutoTeamUp, "{}", kRefused},
        {kPlayerInfo, R"({"rid": "2_1"})", kRefused},
        {kTodayPlayerInfo, R"({"rid": "2_1"})", kRefused},
        {kFindCurRoundVsInfo, "{}"},
        {kRoundBoxReward, R"({"round": 1})", kRefused},
        {kOnekeyReward, "{}", kRefused},
        {kInSystemPulse, R"({"funcName": "refresh"})"},
        {kTourVsShow, "{}"},
        {kWatchTourVsShow, R"({"index": 1, "reportId": "1.1.13.0"})", kRefused},
        {kBattleRecord, R"({"reportId": "1.1.1.0"})", kRefused},
        {kOddPlayerList, "{}"},
        {kBets, R"({"bettedId": "n1_1", "bettingType": 0})", kRefused},
    },
    {.screens = playRounds});

}  // namespace
}  // namespace qel
