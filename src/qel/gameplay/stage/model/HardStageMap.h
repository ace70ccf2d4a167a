#pragma once

#include "qel/gameplay/stage/model/EliteStageMap.h"

namespace qel {

/// A chapter of the play by night; it opens like the gala's.
class HardStageMap : public EliteStageMap {
 public:
  using EliteStageMap::EliteStageMap;
  /// Something was won there and not taken yet.
  bool hasPointReward() const;

 private:
  std::unique_ptr<BaseStagePoint> makePoint(const std::string& id, int index) override;
};

}  // namespace qel
