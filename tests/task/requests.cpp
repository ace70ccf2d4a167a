/*
 * Lists three task requests with their parameters and prepares a player for them, with 20 daily
 * and 400 weekly points, the numbers that the box requests carry.
 */
#include "protocol/task.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::task;

void prepare(PlayerData& ann) {
  ann.set("player.taskCenter.dailyTaskManager.dailyAcPoint", 20);
  ann.set("player.taskCenter.dailyTaskManager.weeklyAcPoint", 400);
}

const HonestRequests kRequests(
    {
        {kTaskReward, R"({"taskId": "Daily_Task_1"})"},
        {kBoxReward, R"({"type": "20"})"},
        {kWeekBoxReward, R"({"type": "400"})"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
