#include "protocol/crossarena.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::crossarena;

void prepare(PlayerData& ann) {
  ann.set("player.crossArena", json(R"({"season": {"number": 1, "id": "CS_1"}, "matrix": "BM_CrossArenaSeason",
          "times": 5, "boosts": 3, "score": 6, "highest": 2, "totalTimes": 9})"));
}

const HonestRequests kRequests(
    {
        {kCrossArenaData, "{}"},
        {kRefreshRivals, "{}"},
        {kBuyChallengeTimes, "{}"},
        {kReports, "{}"},
        {kChangeSlogan, R"({"declareText": "Mind the boat."})"},
        {kEnterBattle, R"({"rivalId": "n1_1", "rivalRank": 7})", kRefused},
        {kScoreReward, R"({"score": 2})"},
        {kAllScoreRewards, "{}"},
        {kRankReward, R"({"rankId": 1})"},
        {kAllRankRewards, "{}"},
        {kServerReward, "{}", kRefused},
        {kReportData, R"({"reportId": "-1"})"},
        {kBoost, R"({"cheeredId": "n1_1"})", kRefused},
        {kChangeHeadImg, R"({"headImg": "P002"})"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
