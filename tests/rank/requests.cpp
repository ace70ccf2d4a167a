/*
 * Lists requests about rankings with a body for each opcode, and hands them to HonestRequests
 * together with fillRankings. The filling puts neighbours into lists through Ranks and gives a
 * stage point its entries through StageRecords. The report on a stage point is the one entry
 * marked as refused.
 */
#include "protocol/rank.h"

#include "server/core/Server.h"
#include "server/features/rank/Ranks.h"
#include "server/features/rank/StageRecords.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::rank;

/// Gives neighbours places in rankings that would still be empty on the server's first day.
void fillRankings(Server& server) {
  auto& ranks = server.get<Ranks>();
  ranks.fillWithNeighbours(listKey(kHeritage), 20, 40, 900);
  ranks.fillWithNeighbours(listKey(kAdventureStars), 30, 1, 40);
  for (const std::string& list : {listKey(kMythTotalScore), kMythTotalRank})
    ranks.fillWithNeighbours(list, 30, 900, 26000);
  auto& records = server.get<StageRecords>();
  // The last two numbers run against each other: the first neighbour gets 31000 + 7400 = 38400 and
  // 50270, the eighth 90200 and 38160.
  for (int number = 1; number <= 8; ++number)
    records.addNeighbours("H01P01", number * 9, 1, 31000 + number * 7400, 52000 - number * 1730);
}

const HonestRequests kRequests(
    {
        {kStageRankReport, R"({"rid": "n1_1", "pointId": "H01P01", "teamId": "sunTeam"})", kRefused},
        {kRankData, R"({"type": 11, "start": 1, "end": 20})"},
        {kSubRankData, R"({"type": 31, "subId": "H002", "start": 1, "end": 20})"},
        {kWorship, R"({"type": 11, "targetRid": "n1_1"})"},
        {kOnekeyWorship, "{}"},
        {kArenaRank, R"({"subId": "AS_1", "start": 1, "end": 20})"},
        {kArenaGroupRank, R"({"subId": "AS_1", "groupId": "Group_1", "start": 1, "end": 20})"},
        {kMythLineRank, R"({"subId": "1", "start": 1, "end": 20})"},
        {kClubArenaRank, R"({"start": 1, "end": 20})"},
        {kSubWorship, R"({"type": 11, "subId": "", "targetRid": "n1_1"})"},
    },
    {.screens = fillRankings});

}  // namespace
}  // namespace qel
