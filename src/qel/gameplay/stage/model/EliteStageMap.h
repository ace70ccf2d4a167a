#pragma once

#include "qel/gameplay/stage/model/BaseStageMap.h"

namespace qel {

/// Opens when the main chapter of its number is passed, too.
class EliteStageMap : public BaseStageMap {
 public:
  using BaseStageMap::BaseStageMap;
  Unlock isUnlock() const override;
  void sync(const Value& data) override;
  /// Once all of it is won, its audience throws diamonds on the stage every day.
  StageBoxState getDiamondState() const;

 private:
  std::unique_ptr<BaseStagePoint> makePoint(const std::string& id, int index) override;
  // When today's were picked up, in server seconds; 0 since the day began.
  std::int64_t _continueDiamondTime = 0;
};

}  // namespace qel
