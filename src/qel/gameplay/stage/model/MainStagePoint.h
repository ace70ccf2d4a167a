#pragma once

#include "qel/gameplay/stage/model/BaseStagePoint.h"

namespace qel {

/// An ordinary point of the main campaign.
class MainStagePoint : public BaseStagePoint {
 public:
  MainStagePoint(World& world, std::string id, int index, const BaseStageMap& owner)
      : BaseStagePoint(world, "StagePoint", std::move(id), index, owner) {}
  bool canWipeOnce() const override;
  std::string getPointDetailViewName() const override;
};

}  // namespace qel
