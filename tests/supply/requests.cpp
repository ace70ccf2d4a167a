/*
 * Pairs one supply request with the player data it refers to, which ExperiencedPlayer also applies
 * to its own player.
 */
#include "protocol/supply.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::supply;

void prepare(PlayerData& ann) {
  // The keys "Power" and "1" must match the request below.
  ann.set("player.recoverInfo", json(R"({"isOpen": 1, "resources": {"Power": {"resource": "IR_Power", "stages": {
          "1": {"amount": 30, "percent": 25}, "2": {"amount": 90, "percent": 75, "diamondCost": 30}}}}})"));
}

const HonestRequests kRequests(
    {
        {kGetSupplyReward, R"({"positionId": "Power", "stageId": "1"})"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
