/*
 * Lists four event point requests for a player whose EP_Coin already has status 1; the last one, a
 * combo reward with empty parameters, is marked kRefused.
 */
#include "protocol/eventpoints.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::eventpoints;

void prepare(PlayerData& ann) { ann.set("player.eventPoints.EP_Coin.status", 1); }

const HonestRequests kRequests(
    {
        {kTriggerEventPoint, R"({"eventPointId": "EP_Glasses", "params": ""})"},
        {kContinueReward, R"({"eventPointId": "EP_Coin"})"},
        {kTriggerEventEgg, R"({"eggType": "1"})"},
        {kTriggerComboReward, "{}", kRefused},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
