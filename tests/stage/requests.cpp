/*
 * Lists requests of the stage protocol together with the records they need to succeed. The
 * constant at the end hands the list, prepare and earnStars to HonestRequests when the program
 * starts. The list and prepare depend on each other: a request that takes a reward names a point,
 * map or badge for which prepare has set the stars, times or status, so a change to one usually
 * needs a change to the other.
 */
#include "protocol/stage.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::stage;

// Three points with 3 stars make 9 in M01, enough for the 8 stars that kObtainStarReward names
// below.
void prepare(PlayerData& ann) {
  for (const char* point : {"M01P01", "M01P02", "M01P03"}) ann.set(pointPath("M01", point, "stars"), 3);
  ann.set(pointPath("M01", "M01P04", "boxReward.status"), 0);
  ann.set(pointPath("M01", "M01P05", "runBoxes.0"), json(R"({"initialPoint": "M01P04", "initialStatus": 0})"));
  ann.set(pointPath("E01", "E01P01", "times"), 3);
  for (const char* point : {"E01P01", "E01P02", "E01P03", "E01P04"}) ann.set(pointPath("E01", point, "stars"), 1);
  ann.set(pointPath("H01", "H01P01", "stars"), 3);
  ann.set("player.teams.HARD", json(R"({"waves": [{"1": "H002"}, {"1": "H012"}], "sub": {}})"));
  ann.set("player.stageBadgeInfo.badgeTaken.Badge_Ticket", 1);
}

/// Gives stars in the last maps, so that most points there can be swept and some can't.
void earnStars(Server& server) {
  // Points 3 and 6 of each map get 2 stars, the other four get 3.
  for (const char* map : {"M08", "M09", "M10"})
    for (int number = 1; number <= 6; ++number)
      server.player("1_1")->set(pointPath(map, map + ("P0" + std::to_string(number)), "stars"), number % 3 ? 3 : 2);
}

// The finish requests carry battle 0 and are expected to be refused, unlike the requests around
// them.
const HonestRequests kRequests(
    {
        {kGetAllStages, "{}"},
        {kEnterStage, R"({"pointId": "M01P02"})"},
        {kFinishStage, R"({"pointId": "M01P02", "battle": 0, "resultData": {"result": 1, "opData": []}})", kRefused},
        {kLeaveStage, "{}"},
        {kWipeStage, R"({"pointId": "M01P02", "wipeTimes": 2, "targetItem": "IR_Gold", "targetNum": 5})"},
        {kObtainStarReward, R"({"mapId": "M01", "stars": 8})"},
        {kObtainBoxReward, R"({"pointId": "M01P04"})"},
        {kRunBox, R"({"pointId": "M01P05"})"},
        {kOneKeyGetReward, R"({"mapId": "M01"})"},
        {kGetMapDiamond, R"({"mapId": "E01"})"},
        {kResetStageTimes, R"({"pointId": "E01P01"})"},
        {kGetBadgeReward, R"({"badgeId": "Badge_Ticket"})"},
        {kEnterHardStage, R"({"pointId": "H01P01", "selectIndex": 2})"},
        {kFinishHardStage, R"({"pointId": "H01P01", "battle": 0, "resultData": {"result": 1, "opData": []}})",
         kRefused},
        {kLeaveHardStage, "{}"},
        {kObtainHardStarReward, R"({"mapId": "H01", "stars": 3})"},
        {kOneKeyGetHardReward, R"({"mapId": "H01"})"},
        {kObtainHardPointReward, R"({"pointId": "H01P01", "kind": 3})"},
        {kGetHeroPresent, R"({"presentId": "Present_1"})"},
    },
    {.player = prepare, .screens = earnStars});

}  // namespace
}  // namespace qel
