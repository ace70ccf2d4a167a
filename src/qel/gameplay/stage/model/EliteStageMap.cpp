/*
 * Adds to the ordinary map a second lock, which depends on the main campaign, and a diamond gift
 * whose state follows from one stored time.
 */
#include "qel/gameplay/stage/model/EliteStageMap.h"

#include "config/Strings.h"
#include "qel/gameplay/stage/model/EliteStagePoint.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

Unlock EliteStageMap::isUnlock() const {
  // The main map is checked first, so its tip is shown when both locks hold. If there is no main
  // map with this number, only the base rule counts.
  const BaseStage* main = getOwner().getOwner().getStage(StageType::kMain);
  const BaseStageMap* chapter = main ? main->getMapByIndex(getIndex()) : nullptr;
  if (chapter && !chapter->isPass())
    return {false, _world.strings().get("Stage_Gala_Locked", Value::map({{"num", getIndex()}}))};
  return BaseStageMap::isUnlock();
}

void EliteStageMap::sync(const Value& data) {
  BaseStageMap::sync(data);
  _continueDiamondTime = data["continueDiamondTime"].integer(_continueDiamondTime);
}

StageBoxState EliteStageMap::getDiamondState() const {
  // This has to come before the time is read, because the time is also 0 on a map that was never
  // passed.
  if (!isPass()) return StageBoxState::kCannotReceive;
  return _continueDiamondTime == 0 ? StageBoxState::kCanReceive : StageBoxState::kHasReceived;
}

std::unique_ptr<BaseStagePoint> EliteStageMap::makePoint(const std::string& id, int index) {
  return std::make_unique<EliteStagePoint>(_world, id, index, *this);
}

}  // namespace qel
