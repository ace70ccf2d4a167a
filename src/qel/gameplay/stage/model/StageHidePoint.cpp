/*
 * Decides whether a hidden point may appear. The first failing check gives the answer: the owning
 * map, the points to pass, the player's level, the events. Only a missing point or level comes
 * with a text to show.
 */
#include "qel/gameplay/stage/model/StageHidePoint.h"

#include "config/Strings.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/eventpoints/model/EventPointManager.h"
#include "qel/gameplay/stage/model/BaseStageMap.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

Unlock StageHidePoint::canShow() const {
  if (!getOwner().isUnlock()) return {false, {}};
  for (const Value& id : _config["OpenPoint"].items()) {
    const BaseStagePoint* needed = _world.get<Stages>().getPointById(id.view());
    // An id that no campaign knows counts as not passed.
    if (!needed || !needed->isPass()) return {false, _world.strings().get("Stage_Elite_Text1")};
  }
  if (_world.get<Player>().getLevel() < getOpenLevel())
    return {false, _world.strings().get("STAGE_NO_OPEN_NOTICE01", Value::map({{"level", getOpenLevel()}}))};
  for (const Value& id : _config["OpenEvent"].items()) {
    const BaseEventPoint* found = _world.get<EventPointManager>().getEventPointDataById(id.view());
    if (!found || !found->isDone()) return {false, {}};
  }
  return {};
}

}  // namespace qel
