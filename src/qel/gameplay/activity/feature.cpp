#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/view/ActivityMainMediator.h"
#include "qel/gameplay/activity/view/SavingsFlight.h"
#include "qel/gameplay/home/api.h"

namespace qel {

/// Each file in `kinds` has a function of its name, which registers the views of that kind. CMake lists the files.
namespace kinds {
#define KIND(name) void name(Client& client);
#include "qel/gameplay/activity/kinds.inc"
#undef KIND
}  // namespace kinds

namespace {

bool hasNew(Client& client, const std::string& id) {
  const auto& system = client.get<ActivitySystem>();
  const BaseActivity* activity = system.getActivityById(id);
  return activity && system.hasRedPointForActivity(*activity);
}

/// The tag on an activity's entrance at home: how long it still runs, or what is special about it.
std::string tagOf(Client& client, const std::string& id) {
  const auto& row = client.world().config().row<ActivityRow>(id);
  if (!row.activityConfig.has("showTime")) {
    // The tag "NEW" disappears as soon as the activity has no red point.
    const bool isPast = row.tag == "NEW" && !hasNew(client, id);
    return row.tag.empty() || isPast ? std::string() : client.world().strings().get("Activity_Tag_" + row.tag);
  }
  const double left = static_cast<double>(client.get<ActivitySystem>().getActivityRemainTime(id)) / 1000;
  return TimeUtil::formatTime(left > TimeUtil::kDaySeconds ? "${d} d ${HH} h" : "${HH}:${MM}:${SS}", left);
}

}  // namespace

namespace features {

void activity(Client& client) {
  client.startWith<ActivitySystem>();
  client.startWith<SavingsFlight>();
  client.views().add<ActivityMainMediator>(kActivityMainView, "asset/ui/ActivityMainView.csb").unlock = "Activity";
#define KIND(name) kinds::name(client);
#include "qel/gameplay/activity/kinds.inc"
#undef KIND
  client.get<HomeEntrances>().add({.id = "activity",
                                   .place = HomeEntrance::Place::Left,
                                   .order = 20,
                                   .icon = "events",
                                   .name = "Activity_Title",
                                   .unlock = "Activity",
                                   .open = [&client] { client.open(Route::to(kActivityMainView)); },
                                   .hasNew = [&client] { return client.get<ActivitySystem>().hasRedPoint(); },
                                   .subtitle = {}});

  // Some activities have an entrance of their own on the home screen while they run, after the entrances that are
  // always there. Activities for the player's first days use HomeEntrance::Place::Guest.
  constexpr int kAfterRankings = 60;
  ConfigReader& config = client.world().config();
  for (const std::string& id : config.getKeysOfTable("Activity")) {
    const auto& row = config.row<ActivityRow>(id);
    if (row.showTab != static_cast<int>(ActivityShowTab::kInHome)) continue;
    client.get<HomeEntrances>().add(
        {.id = id,
         .place = row.time == "REGISTER" ? HomeEntrance::Place::Guest : HomeEntrance::Place::Left,
         .order = kAfterRankings + row.showIndex,
         .icon = row.icon,
         .name = row.title,
         // The activity's row says for whom it opens.
         .unlock = {},
         .open =
             [&client, id] {
               client.get<SavingsFlight>().hideBubble(id);
               client.get<ActivitySystem>().tryEnter(id);
             },
         .hasNew = [&client, id] { return hasNew(client, id); },
         .subtitle = [&client, id] { return tagOf(client, id); },
         .bubble = [&client, id,
                    icon = row.icon] { return client.get<SavingsFlight>().hasBubble(id) ? icon : std::string(); },
         .shown =
             [&client, id] {
               const BaseActivity* activity = client.get<ActivitySystem>().getActivityById(id);
               return activity && activity->isOpen() && !activity->isFinished();
             }});
  }
}

}  // namespace features
}  // namespace qel
