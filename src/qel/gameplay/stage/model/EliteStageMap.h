#pragma once

#include "qel/gameplay/stage/model/BaseStageMap.h"

namespace qel {

/// A map of the elite campaign. It opens when the elite map before it and the main map of the same number are passed.
class EliteStageMap : public BaseStageMap {
 public:
  using BaseStageMap::BaseStageMap;
  Unlock isUnlock() const override;
  void sync(const Value& data) override;
  /// The state of the diamonds that a passed map gives every day.
  StageBoxState getDiamondState() const;

 private:
  std::unique_ptr<BaseStagePoint> makePoint(const std::string& id, int index) override;
  // When the player took today's diamonds, in server seconds; 0 while they are not taken.
  std::int64_t _continueDiamondTime = 0;
};

}  // namespace qel
