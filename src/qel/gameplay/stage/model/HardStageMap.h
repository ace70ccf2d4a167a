#pragma once

#include "qel/gameplay/stage/model/EliteStageMap.h"

namespace qel {

/// A map of the hard campaign. It opens like a map of the elite campaign.
class HardStageMap : public EliteStageMap {
 public:
  using EliteStageMap::EliteStageMap;
  /// Whether a point of the map has a reward that the player can claim.
  bool hasPointReward() const;

 private:
  std::unique_ptr<BaseStagePoint> makePoint(const std::string& id, int index) override;
};

}  // namespace qel
