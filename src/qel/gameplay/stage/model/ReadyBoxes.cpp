/*
 * Finds what the player can claim, from a single point up to a whole campaign. A campaign asks its
 * maps and a map asks its points, all reading the current state without changing it.
 */
#include "qel/gameplay/stage/model/ReadyBoxes.h"

#include <algorithm>

#include "qel/gameplay/stage/model/BaseStage.h"
#include "qel/gameplay/stage/model/BaseStageMap.h"
#include "qel/gameplay/stage/model/BaseStagePoint.h"
#include "qel/gameplay/stage/model/HardStageMap.h"
#include "qel/gameplay/stage/model/StagePointBox.h"

namespace qel {

int countReadyBoxes(const BaseStageMap& map) {
  const auto& boxes = map.getMapBoxData();
  auto ready =
      std::ranges::count_if(boxes, [](const MapBox& box) { return box.boxState == StageBoxState::kCanReceive; });
  for (int i = 1; i <= map.getPointCount(); ++i) {
    const BaseStagePoint& point = *map.getPointByIndex(i);
    // Each check adds 0 or 1, so a point with both kinds of box ready adds 2.
    ready += hasReadyPointBox(point) + hasReadyRunBox(point);
  }
  return static_cast<int>(ready);
}

bool hasSomethingToTake(const BaseStageMap& map) {
  if (countReadyBoxes(map) > 0) return true;
  // Hard maps must be tested first: they derive from EliteStageMap, so the elite cast would match
  // them too and look at diamonds instead of point rewards.
  if (const auto* hard = dynamic_cast<const HardStageMap*>(&map)) return hard->hasPointReward();
  const auto* elite = dynamic_cast<const EliteStageMap*>(&map);
  return elite && elite->getDiamondState() == StageBoxState::kCanReceive;
}

bool hasSomethingToTake(const BaseStage& stage) {
  for (int index = 1; index <= stage.getUnlockMapCount(); ++index)
    if (hasSomethingToTake(*stage.getMapByIndex(index))) return true;
  return false;
}

std::vector<const EliteStageMap*> mapsWithDiamonds(const BaseStage& elite) {
  std::vector<const EliteStageMap*> maps;
  // This can run over locked maps as well, since getDiamondState gives kCannotReceive for a map
  // that is not passed.
  for (int index = 1; index <= elite.getMapCount(); ++index)
    if (const auto* map = dynamic_cast<const EliteStageMap*>(elite.getMapByIndex(index));
        map && map->getDiamondState() == StageBoxState::kCanReceive)
      maps.push_back(map);
  return maps;
}

bool hasReadyPointBox(const BaseStagePoint& point) { return point.getBox() && point.getBox()->hasRedPoint(); }

bool hasReadyRunBox(const BaseStagePoint& point) {
  // Only slot 0 is looked at, and it may be null when a box with a higher number came first.
  const auto& boxes = point.getRunBoxList();
  return point.isPass() && !boxes.empty() && boxes.front() &&
         boxes.front()->getInitialStatus() == StageBoxState::kCanReceive;
}

}  // namespace qel
