// The requests about activities, and all kinds of activities that belong to no other feature.
#include "protocol/activity.h"

#include "protocol/develop.h"
#include "server/features/activity/Activities.h"
#include "server/features/debug/DebugOperations.h"

namespace qel {

/// Each file in activity/kinds has a function of its name, which registers that kind of activity. CMake lists the
/// files.
namespace kinds {
#define KIND(name) void name(Server& server);
#include "server/features/activity/kinds.inc"
#undef KIND
}  // namespace kinds

namespace features {

void activity(Server& server) {
  using namespace protocol::activity;
  namespace codes = protocol::develop;
  auto& activities = server.get<Activities>();
#define KIND(name) kinds::name(server);
#include "server/features/activity/kinds.inc"
#undef KIND
  server.get<DebugOperations>().add(372, [&](PlayerData&, const Value&) {
    for (const std::string& roleId : server.roleIds())
      if (PlayerData* player = server.player(roleId)) activities.beginAnew(*player);
    return std::string();
  });
  server.handle(kDoActivity, [&activities](PlayerData& player, const DoActivity& asked) {
    return activities.act(player, asked.activityId, asked.childId.value_or(""), asked.param);
  });
  server.handle(kActivityById, [&activities](PlayerData& player, const AboutActivity& asked) {
    return activities.refresh(player, asked.activityId, asked.childId.value_or("")) ? GS_SUCCESS : codes::kLocked;
  });
}

}  // namespace features
}  // namespace qel
