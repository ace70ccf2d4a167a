#include "protocol/activity.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::activity;

void prepare(PlayerData& ann) {
  const std::int64_t later = ann.world().serverMillis() + 1'000'000'000;
  ann.set("player.activities.activityMap.Act_Task_1",
          Value::map({{"timeStamp", Value::map({{"openTs", 1}, {"finishTs", later}})},
                      {"taskList", json(R"({"ActTask_Week_2": {"taskStatus": 1}})")}}));
}

const HonestRequests kRequests(
    {
        {kDoActivity,
         R"({"activityId": "Act_Task_1", "childId": "", "param": {"doActivityType": 101, "taskId": "ActTask_Week_2"}})"},
        {kActivityById, R"({"activityId": "Act_Task_1", "childId": ""})"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
