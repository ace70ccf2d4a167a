/*
 * Keeps the home screen's entrances sorted, picks those to show in a place, and checks the unlock
 * before one opens. A note in the custom data marks a function as newly unlocked: it gives the
 * entrance a red point until noteVisit() removes it.
 */
#include <algorithm>

#include "qel/base/CustomDataSystem.h"
#include "qel/base/Events.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/home/api.h"

namespace qel {

void HomeEntrances::add(HomeEntrance entrance) {
  // Inserts before the first larger order, so equal orders stay in the order of adding: with 10,
  // 20 and 30 present, another 20 goes just before the 30.
  const auto later = std::ranges::find_if(_entrances, [&](const auto& known) { return known->order > entrance.order; });
  // Each entrance has its own allocation, so the pointers from at() and all() stay valid when the
  // vector grows.
  _entrances.insert(later, std::make_unique<HomeEntrance>(std::move(entrance)));
}

std::vector<const HomeEntrance*> HomeEntrances::at(HomeEntrance::Place place) const {
  std::vector<const HomeEntrance*> found;
  for (const HomeEntrance* entrance : all())
    if (entrance->place == place && SystemKeeper(world()).canShow(entrance->unlock) &&
        (!entrance->shown || entrance->shown()))
      found.push_back(entrance);
  return found;
}

std::vector<const HomeEntrance*> HomeEntrances::all() const {
  std::vector<const HomeEntrance*> found;
  for (const auto& entrance : _entrances) found.push_back(entrance.get());
  return found;
}

void HomeEntrances::enter(const HomeEntrance& entrance) const {
  const auto unlock = SystemKeeper(world()).isUnlock(entrance.unlock, entrance.name);
  if (!unlock) return showTip(unlock.tip, 1.5f);
  noteVisit(entrance.unlock);
  entrance.open();
}

void HomeEntrances::noteVisit(const std::string& function) const {
  // Views that are shown also lead here, so without a note there is neither a removal nor a
  // refresh of the red points.
  if (!get<CustomDataSystem>().has(PrefixType::kGlobal, newEntranceNote(function))) return;
  get<CustomDataSystem>().removeValue(PrefixType::kGlobal, newEntranceNote(function));
  dispatch(EVT_REDPOINT_REFRESH);
}

bool HomeEntrances::isNewlyUnlocked(const HomeEntrance& entrance) const {
  return get<CustomDataSystem>().has(PrefixType::kGlobal, newEntranceNote(entrance.unlock));
}

bool HomeEntrances::hasNew(const HomeEntrance& entrance) const {
  // A locked entrance has no red point, whatever its own hasNew() would say.
  if (!SystemKeeper(world()).isUnlock(entrance.unlock)) return false;
  return isNewlyUnlocked(entrance) || (entrance.hasNew && entrance.hasNew());
}

}  // namespace qel
