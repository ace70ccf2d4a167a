/*
 * Collects the doors that the contests add, and decides which are shown, in what order, and
 * whether any has news.
 */
#include "qel/gameplay/arena/controller/ContestDoors.h"

#include <algorithm>
#include <tuple>

#include "legs/GameConfigs.h"
#include "qel/gameplay/arena/keys.h"
#include "qel/gameplay/common/WayBack.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

// Each door has its own allocation, so the pointers from shown() stay valid when more doors are
// added.
void ContestDoors::add(ContestDoor door) { _doors.push_back(std::make_unique<ContestDoor>(std::move(door))); }

bool ContestDoors::isUnlock(const ContestDoor& door) const { return bool(SystemKeeper(world()).isUnlock(door.unlock)); }

std::vector<const ContestDoor*> ContestDoors::shown() const {
  std::vector<const ContestDoor*> doors;
  for (const auto& door : _doors)
    if (SystemKeeper(world()).canShow(door->unlock) &&
        !(!door->closeSwitch.empty() && world().get<GameConfigs>().has(door->closeSwitch)) &&
        (!door->canShow || door->canShow()))
      doors.push_back(door.get());
  // False sorts before true, so an unlocked door of order 9 stands before a locked one of order 1.
  // Doors that tie stay in the order they were added.
  std::ranges::stable_sort(doors, [this](const ContestDoor* a, const ContestDoor* b) {
    return std::tuple(!isUnlock(*a), a->order) < std::tuple(!isUnlock(*b), b->order);
  });
  return doors;
}

bool ContestDoors::hasRedPoint() const {
  const std::vector<const ContestDoor*> doors = shown();
  // A locked door gives no red point, even if its contest has news.
  return std::ranges::any_of(
      doors, [this](const ContestDoor* door) { return isUnlock(*door) && door->hasNew && door->hasNew(); });
}

std::string ContestDoors::triesText(int left, int usual) const {
  if (left <= 0) return text("StageSp_DoneShort");
  // 3 left of 5 gives 3 and 5. With 7 left after buying, both numbers are 7, so the first never
  // exceeds the second.
  return text("Arena_Left", Value::map({{"num", left}, {"most", std::max(left, usual)}}));
}

void ContestDoors::leave(QelAreaViewMediator& contest) { goBack(contest, Route::to(kArenaEntranceView)); }

}  // namespace qel
