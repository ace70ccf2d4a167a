/*
 * Finds the highest factor that the open activities give for one kind of fight.
 */
#include "qel/gameplay/activity/model/ResourceDoubleActivity.h"

#include <algorithm>

#include "legs/World.h"
#include "qel/gameplay/activity/model/ActivityList.h"

namespace qel {

double resourceRate(World& world, std::string_view environment) {
  double best = 1;
  for (const BaseActivity* activity : world.get<ActivityList>().getActivitysByType("RESOURCEDOUBLE")) {
    if (!activity->isOpen()) continue;
    const auto& rates = static_cast<const ResourceDoubleActivity*>(activity)->getGameEvnEffect();
    // Overlapping activities don't multiply: 1.5 and 2 give 2. A factor below 1 has no effect,
    // because the search starts at 1.
    if (const auto found = rates.find(environment); found != rates.end()) best = std::max(best, found->second);
  }
  return best;
}

}  // namespace qel
