#pragma once

#include "qel/gameplay/stage/model/BaseStageMap.h"

namespace qel {

/// A map of the elite campaign. To open it, the main map of the same number must be passed, too.
class EliteStageMap : public BaseStageMap {
 public:
  using BaseStageMap::BaseStageMap;
  Unlock isUnlock() const override;
  void sync(const Value& data) override;
  /// Whether the player can claim the diamonds that a passed map gives every day.
  StageBoxState getDiamondState() const;

 private:
  std::unique_ptr<BaseStagePoint> makePoint(const std::string& id, int index) override;
  // When the player took today's diamonds, in server seconds; 0 if he hasn't.
  std::int64_t _continueDiamondTime = 0;
};

}  // namespace qel
