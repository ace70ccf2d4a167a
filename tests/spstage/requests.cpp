/*
 * Registers sample requests of the special stages, together with the player data and stored fights
 * they are sent against; kRefused marks those the server is expected to turn down.
 */
#include "protocol/spstage.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::spstage;

// The earlier progress on GoM01P01 is what lets the sweep through, and the 150 points are there
// for the first box.
void prepare(PlayerData& ann) {
  ann.set("player.spStages.StageSp_Gold", json(R"({"total": 150, "points": {"GoM01P01": {"progress": 0.8}}})"));
}

void keepFights(Server& server) {
  server.secret("spstage.best.GoM01P01") = json(R"([{"role": "2_1", "progress": 1, "combat": 19420},
      {"role": "1_1", "progress": 0.8, "combat": 17694}])");
}

const HonestRequests kRequests(
    {
        {kEnterSpStage, R"({"pointId": "GoM01P01"})"},
        {kFinishSpStage, R"({"pointId": "GoM01P01", "battle": 0, "resultData": {"result": 1}})", kRefused},
        {kSweepSpStage, R"({"pointId": "GoM01P01"})"},
        {kQuickChallenge, R"({"pointId": "GoM01P01"})"},
        {kWatchSpReport, R"({"pointId": "GoM01P01", "rid": "1001_1"})", kRefused},
        {kGetBestReports, R"({"pointId": "GoM01P01"})"},
        {kOpenSpProgressReward, R"({"targetProgress": "SSPro_Gold_1"})"},
    },
    {.player = prepare, .screens = keepFights});

}  // namespace
}  // namespace qel
