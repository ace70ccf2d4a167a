/*
 * Pairs cross arena messages with sample bodies, marks the ones that are to be refused, and hands
 * them to HonestRequests together with prepare, which gives the player a running season and some
 * progress.
 */
#include "protocol/crossarena.h"

#include "qel/gameplay/arena/model/ArenaSeason.h"
#include "support/Calendar.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::crossarena;

void prepare(PlayerData& ann) {
  constexpr std::int64_t kDay = 24 * 3600;
  // Season times are in seconds, so kTestStart is cut down from milliseconds. The season began a
  // day earlier and rests six days later, which puts the test start in its open part.
  const std::int64_t now = kTestStart / 1000;
  ann.set("player.crossArena", json(R"({"matrix": "BM_CrossArenaSeason", "times": 5, "boosts": 3, "score": 6,
          "highest": 2, "totalTimes": 9})"));
  ann.set("player.crossArena.season",
          writeFields(ArenaSeason{
              .number = 1, .id = "CS_1", .begins = now - kDay, .rests = now + 6 * kDay, .ends = now + 7 * kDay}));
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
