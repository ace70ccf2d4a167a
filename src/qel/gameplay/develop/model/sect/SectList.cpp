/*
 * Creates a sect for each key of "SectMain" and brings them up to date whenever "develop.sectInfo"
 * changes or is deleted. A refresh hands every sect its part of the player's data and notes
 * postures that have newly opened. The sects are held by pointer, and the lookups by id return
 * null for an unknown one.
 */
#include "qel/gameplay/develop/model/sect/SectList.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

SectList::SectList(World& world) : _world(world) {
  for (const std::string& id : world.config().getKeysOfTable("SectMain"))
    _sects.push_back(std::make_unique<Sect>(world, id));
  auto& player = world.get<PlayerSync>();
  _connections.push_back(player.onChange("develop.sectInfo", [this](const Value&) { refresh(); }));
  _connections.push_back(player.onDelete("develop.sectInfo", [this](const Value&) { refresh(); }));
}

void SectList::refresh() {
  // A level of the catalog changes what all postures give, so every change refreshes all of them.
  const Value& known = _world.get<PlayerSync>().part("develop.sectInfo.sects");
  for (const auto& sect : _sects) {
    const Value& data = known[sect->id];
    // The catalog goes first, because postureBuff below reads the level that this call sets.
    sect->catalog.sync(data["catalog"]);
    for (const auto& posture : sect->postures) {
      // Has to be read before `sync` overwrites it.
      const bool wasOwned = posture->isOwned();
      posture->sync(data["postures"][posture->getId()], sect->postureBuff());
      // Once set, the flag stays until setNewStatus clears it. A posture that arrives already
      // raised doesn't count as new.
      _hasNew |= posture->isOwned() && !wasOwned && posture->getLevel() == 0;
    }
  }
}

double SectList::secondsToRaise(std::string_view id) const {
  const double end = _world.get<PlayerSync>().part("develop.sectInfo.cdQueue")[id].number();
  // The queue holds end times in server ms: an end of 10500 at time 8000 gives 2.5 seconds, and an
  // end in the past gives 0.
  return std::max(0.0, (end - static_cast<double>(_world.serverMillis())) / 1000);
}

Sect* SectList::getSectById(std::string_view sectId) const {
  for (const auto& sect : _sects)
    if (sect->id == sectId) return sect.get();
  return nullptr;
}

SectPosture* SectList::getPostureById(std::string_view postureId) const {
  for (const auto& sect : _sects)
    for (const auto& posture : sect->postures)
      if (posture->getId() == postureId) return posture.get();
  return nullptr;
}

}  // namespace qel
