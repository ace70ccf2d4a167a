/*
 * Lists one request with fitting parameters for each action of the Road Show, together with a
 * player whose data allows them. The entry marked as refused is the exception.
 */
#include "protocol/adventure.h"

#include "support/Calendar.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::adventure;

// The state is laid out for the requests below: rage for the unique skill, goods on the cart, a
// box that waits and a second stop with stars for the sweep.
void prepare(PlayerData& ann) {
  ann.set("player.saStages", json(R"({"point": "AM028P01", "stars": {"AM028P01": 1, "AM028P02": 3}, "flair": 12,
          "load": {"IR_Gold": {"amount": 900, "time": 1}, "IM_CocoaExp": {"amount": 9, "time": 1}}, "waiting": 2,
          "enemy": {"number": 1, "hp": 600, "seed": 7, "time": 0},
          "boxes": {"0": {"quality": 1, "endTime": 1}, "1": {"quality": 2}}})"));
  // Box 0 ended long ago and can be taken, while box 1 stays closed for another 20 hours and can
  // be unlocked early.
  ann.set("player.saStages.boxes.1.endTime", kTestStart / 1000 + 20 * 3600);
}

const HonestRequests kRequests(
    {
        {kBuyVitality, "{}"},
        {kBuyVigour, "{}"},
        {kEnterAdventureBattle, R"({"pointId": "AM028P03"})"},
        {kFinishAdventureBattle, R"({"pointId": "AM028P01", "battle": 1, "resultData": {}})", kRefused},
        {kObtainAdventureReward, "{}"},
        {kChangeAdventurePoint, R"({"pointId": "AM028P02"})"},
        {kLeaveAdventureBattle, "{}"},
        {kFinishAdEnemy, R"({"beats": 3, "helps": 1})"},
        {kWipeOneFinishAdEnemy, "{}"},
        {kObtainAdBoxReward, R"({"positionId": 0})"},
        {kChangeAdBoxRewardIndex, R"({"positionId": 3})"},
        {kUnlockAdBoxReward, R"({"positionId": 1})"},
        {kCloseAdBoxReward, R"({"positionId": 1})"},
        {kEnterAdventureStage, "{}"},
        {kLeaveAdventureStage, "{}"},
        {kBuyAdventureRewardMax, "{}"},
        {kUniqueSkillDamage, "{}"},
        {kWipeAdventureStage, R"({"pointId": "AM028P02"})"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
