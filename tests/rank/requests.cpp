#include "protocol/rank.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::rank;

const HonestRequests kRequests({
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
});

}  // namespace
}  // namespace qel
