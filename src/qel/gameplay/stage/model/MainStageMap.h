#pragma once

#include "qel/gameplay/stage/model/BaseStageMap.h"

namespace qel {

/// A map of the main campaign. It may have a hidden point.
class MainStageMap : public BaseStageMap {
 public:
  using BaseStageMap::BaseStageMap;

 private:
  std::unique_ptr<BaseStagePoint> makePoint(const std::string& id, int index) override;
  std::unique_ptr<BaseStagePoint> makeHidePoint(const std::string& id, int index) override;
};

}  // namespace qel
