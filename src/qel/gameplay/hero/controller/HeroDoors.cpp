/*
 * Keeps the doors sorted by `order` and asks SystemKeeper before one is opened or marked as new.
 */
#include <algorithm>

#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

void HeroDoors::add(HeroDoor door) {
  // Only a greater order counts as later, so doors with equal orders stay as they were added.
  const auto later = [&](const HeroDoor& other) { return other.order > door.order; };
  _doors.insert(std::ranges::find_if(_doors, later), std::move(door));
}

void HeroDoors::enter(const HeroDoor& door, const std::string& heroId) const {
  if (const auto unlock = SystemKeeper(world()).isUnlock(door.unlock, door.name); !unlock) return showTip(unlock.tip);
  door.open(heroId);
}

bool HeroDoors::hasNew(const HeroDoor& door, const std::string& heroId) const {
  // `door.hasNew` may be unset, so it is tested before the call.
  return door.hasNew && SystemKeeper(world()).isUnlock(door.unlock) && door.hasNew(heroId);
}

bool HeroDoors::hasNew(const std::string& heroId) const {
  return std::ranges::any_of(_doors, [&](const HeroDoor& door) { return !door.isShared && hasNew(door, heroId); });
}

}  // namespace qel
