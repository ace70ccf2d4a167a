#pragma once

#include "qel/gameplay/stage/model/BaseStagePoint.h"

namespace qel {

/// An optional point of a main map: a hidden fight or a minigame. It is open as soon as the map shows it.
class StageHidePoint : public BaseStagePoint {
 public:
  StageHidePoint(World& world, std::string id, int index, const BaseStageMap& owner)
      : BaseStagePoint(world, "StagePoint", std::move(id), index, owner) {}
  Unlock isUnlock() const override { return {}; }
  Unlock canShow() const override;
  std::string getPointDetailViewName() const override {
    return isGame() ? "StageMiniGameDetailView" : "stagePointDetailView";
  }
};

}  // namespace qel
