#include "protocol/activity.h"

#include "config/ConfigReader.h"
#include "server/features/activity/Activities.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::activity;

/// Starts all activities at once, so that every screen has something to show.
void prepare(Server& server) {
  PlayerData& ann = *server.player("1_1");
  for (const std::string& id : ann.world().config().getKeysOfTable("Activity"))
    if (const ActivityWindow turn = activityWindow(ann.world(), id);
        turn.finish > turn.open && ann.at(kActivityMap + id + ".timeStamp").isNull())
      server.get<Activities>().beginNow(ann, id);
  ann.set("player.activities.activityMap.Act_Task_1.taskList.ActTask_Week_2.taskStatus", 1);
  // The player has broken a large stone and not taken its reward yet.
  const std::string stones = "player.activities.activityMap.DrawCard_Potential.";
  ann.set(stones + "drawNotObtainType", 2);
  ann.set(stones + "rewards", Value::list({Value::map({{"type", 2}, {"code", "IM_Potential"}, {"amount", 12}})}));
}

/// Gives some activities a progress, so that their screens show them neither empty nor full.
void save(Server& server) {
  PlayerData& ann = *server.player("1_1");
  const std::string all = "player.activities.activityMap.";
  ann.set(all + "SpringDeposit.dailyDeposit.1.deposit", 18400);
  ann.set(all + "Act_Bowl.totalSpentAmount", 460);
  ann.set(all + "Act_Bowl.totalSavedAmount", 46);
  ann.set(all + "ActivityMedal_0801.exp", 414);
}

const HonestRequests kRequests(
    {
        {kDoActivity,
         R"({"activityId": "Act_Task_1", "childId": "", "param": {"doActivityType": 101, "taskId": "ActTask_Week_2"}})"},
        {kActivityById, R"({"activityId": "Act_Task_1", "childId": ""})"},
    },
    {.server = prepare, .screens = save});

}  // namespace
}  // namespace qel
