#include "protocol/tower.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::tower;

/// Ann played some days ago. She has already reached a higher floor than the one where her next day begins.
void prepare(PlayerData& ann) {
  ann.set(kTower, json(R"({"gameInfo": {"floorLevel": 12, "status": 0}, "best": 80, "paid": 2, "day": 1,
      "team": {"waves": [{"1": "H002", "2": "H009", "5": "H014"}], "sub": {}}, "hp": {"H007": 0}})"));
}

const HonestRequests kRequests(
    {
        {kEnterInfiniteGame, "{}"},
        {kSyncActions, R"({"actions": [{"type": "open", "pos": 11, "params": {}}], "number": 1})", kRefused},
        {kTeamUp, R"({"team": {"waves": [{"1": "H002", "5": "H014"}], "sub": {}}})"},
        {kAutoTeamUp, "{}"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
