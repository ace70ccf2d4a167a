/*
 * Lists sample bodies for the arena requests and hands them to HonestRequests together with
 * prepare, which writes the arena data that they build on. Entries marked kRefused carry a body
 * that the server is expected to turn down, the others one that it should accept.
 */
#include "protocol/arena.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::arena;

// The numbers have to fit the bodies below: score 6 covers the reward for score 2, and best 900
// lies within rank 1000.
void prepare(PlayerData& ann) {
  ann.set("player.arena", json(R"({"season": 1, "seasonId": "AS_1", "matrix": "BM_ArenaSeason_1", "times": 5,
          "score": 6, "best": 900, "prize": {"seasonId": "AS_1", "rank": 900}})"));
}

// A constant at namespace scope is built during static initialisation, so no function here has to
// name it.
const HonestRequests kRequests(
    {
        {kMyRank, "{}"},
        {kArenaData, R"({"arenaType": "arena"})"},
        {kChallenge, R"({"rival": 7, "rid": "n1_1"})", kRefused},
        {kRefreshPlayer, "{}"},
        {kBuyChallengeTimes, R"({"times": 2, "useTicket": true})"},
        {kGetScoreReward, R"({"score": 2})"},
        {kGetRankReward, R"({"rank": 1000})"},
        {kChangeDeclare, R"({"declareText": "Mind the hat."})"},
        {kGetSeasonReward, "{}"},
        {kArenaReport, "{}"},
        {kOffTip, "{}"},
        {kReport, R"({"reportId": "-1"})"},
        {kAutoEmbattleTeam, "{}"},
        {kChangePlayerImage, R"({"headImg": "P002"})"},
        {kGiveThumbsUp, R"({"reportId": "-1"})"},
        {kArenaWipe, R"({"rival": 7, "rid": "n1_1"})", kRefused},
        {kArenaWorship, R"({"rank": 1, "rid": "n1_1"})", kRefused},
        {kArenaRevenge, R"({"reportId": "1"})", kRefused},
        {kGetAllScoreReward, "{}"},
        {kGetAllOnekeyWorship, "{}"},
        {kGetAllOnekeyStronger, "{}"},
        {kQueryGroups, "{}"},
        // Ann already has a camp, and players keep theirs for ever.
        {kEnterGroup, R"({"groupId": "Group_2"})", kRefused},
        {kRandomJoin, "{}", kRefused},
        {kQueryBroadCast, "{}"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
