#include "qel/base/ResetSystem.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Stage.h"
#include "legs/ResetRow.h"
#include "legs/TimeUtil.h"

namespace qel {

namespace {
// Seconds that the server may need to send the new numbers.
constexpr std::int64_t kServerDelay = 2;
}  // namespace

bool ResetDone::has(std::string_view id) const { return std::ranges::find(ids, id) != ids.end(); }

ResetSystem::ResetSystem(Client& client) : Actor(client), _checked(world().get<TimeUtil>().now() - kServerDelay) {
  keep(client.stage().scheduler().every(1, [this](float) { reportResets(); }));
}

void ResetSystem::reportResets() {
  const TimeUtil& time = world().get<TimeUtil>();
  const std::int64_t now = time.now() - kServerDelay;
  const std::int64_t before = std::exchange(_checked, now);
  // Only a new day counts, not a shop that is filled again at noon. If the clock was set back, counting starts anew.
  if (now <= before || time.isSameDay(before, now)) return;
  ResetDone done;
  for (const std::string& id : world().config().getKeysOfTable("Reset")) {
    const Value& rule = world().config().row<ResetRow>(id).resetSystem;
    if (rule["resetMode"].view() == "CD") continue;
    const std::int64_t next = time.getNextRefreshTime(before, rule);
    if (next != 0 && next <= now) done.ids.emplace_back(id);
  }
  if (!done.ids.empty()) dispatch(EVT_RESET_DONE, done);
}

}  // namespace qel
