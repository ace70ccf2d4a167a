/*
 * Lists requests of the collection protocol with their payloads, all but two of which name hero
 * H002, and hands them over with a function that prepares her foods.
 */
#include "protocol/collection.h"

#include "protocol/develop.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::collection;

void prepare(PlayerData& ann) {
  // Phases 1_1 to 1_3 are already recorded, since kUnlockFavor asks for 2_1.
  ann.set(protocol::develop::kDevelop + "collectInfo.heroes.H002.foods",
          json(R"({"CollectPhase_H002_1_1": 1, "CollectPhase_H002_1_2": 1, "CollectPhase_H002_1_3": 1})"));
}

const HonestRequests kRequests(
    {
        {kUnlockFavor, R"({"heroId": "H002", "phaseId": "CollectPhase_H002_2_1"})"},
        {kSecretReward, R"({"heroId": "H002", "secretId": "CollectSecret_H002_1"})"},
        {kUnlockStory, R"({"heroId": "H002", "storyId": "ColStory_H002_1"})"},
        {kBirthdayGift, R"({"heroId": "H002"})", kRefused},
        {kGroupReward, R"({"groupId": "CollectGroup_1", "star": 6})"},
        {kOpenMemory, R"({"memoryId": "CollectMemory_2"})"},
        {kExchangeFood, R"({"id": "IM_Food01", "way": 1, "amount": 3})"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
