/*
 * Turns the synchronized "recoverInfo" into entries with their shares. Nothing is cached:
 * getSupplyList builds a new list from PlayerSync each time, so a pointer from next() is valid
 * only as long as the entry it came from.
 */
#include "qel/gameplay/supply/model/QelSupply.h"

#include <algorithm>

#include "common/Fields.h"
#include "legs/GameConfigs.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

const RecoverStage* SupplyEntry::next() const {
  const auto found = std::ranges::find_if(stages, [](const RecoverStage& stage) { return !stage.isReceived(); });
  return found == stages.end() ? nullptr : &*found;
}

bool QelSupply::getIsOpen() const {
  // A "closeQelSupply" in GameConfigs closes the feature even for a player whose isOpen is 1.
  return !_world.get<GameConfigs>().has("closeQelSupply") &&
         _world.get<PlayerSync>().part("recoverInfo")["isOpen"].integer() == 1;
}

std::vector<SupplyEntry> QelSupply::getSupplyList() const {
  std::vector<SupplyEntry> list;
  for (const auto& [id, known] : _world.get<PlayerSync>().part("recoverInfo")["resources"].members()) {
    SupplyEntry entry{std::string(id), known["resource"].text(), {}};
    for (const auto& [stage, data] : known["stages"].members()) {
      entry.stages.push_back(readFields<RecoverStage>(data));
      // Both ids are keys of the maps and not among the FIELDS of RecoverStage, so readFields
      // leaves them empty.
      entry.stages.back().positionId = id;
      entry.stages.back().stageId = stage;
    }
    list.push_back(std::move(entry));
  }
  return list;
}

bool QelSupply::isWaiting() const {
  return std::ranges::any_of(getSupplyList(), [](const SupplyEntry& entry) { return entry.isWaiting(); });
}

}  // namespace qel
