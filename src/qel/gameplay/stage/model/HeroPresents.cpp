/*
 * Works out which hero comes next and whether it can be claimed, from the table, the player's
 * synced data and the passed points. It stores no progress of its own, so answers follow the
 * latest data.
 */
#include "qel/gameplay/stage/model/HeroPresents.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

std::string HeroPresents::current() const {
  // The order of the table's keys decides which hero is next, whether or not its point has been
  // passed.
  for (const std::string& id : _world.config().getKeysOfTable("StageHeroPresent"))
    if (!isReceived(id)) return id;
  return {};
}

RowOf<"StageHeroPresent"> HeroPresents::getConfig(std::string_view id) const {
  return _world.config().row<"StageHeroPresent">(id);
}

bool HeroPresents::isReceived(std::string_view id) const {
  return !_world.get<PlayerSync>().part("heroPresents")[id].isNull();
}

bool HeroPresents::isReached(std::string_view id) const {
  return _world.get<Stages>().isPass(getConfig(id)["Point"].view());
}

bool HeroPresents::hasRedPoint(std::string_view id) const {
  // The empty id is tested first because current returns one when all heroes are claimed, and no
  // row should be looked up for it.
  return !id.empty() && isReached(id) && !isReceived(id) &&
         SystemKeeper(_world).isUnlock(getConfig(id)["unlock"].view()).unlocked;
}

}  // namespace qel
