#pragma once

#include "common/Value.h"
#include "qel/base/BaseWidget.h"

namespace qel {

/// Heroes who hit harder or softer at a point: up to three portraits, and by how much.
class RestraintStageWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/RestraintStagePanel.csb";
  struct Data {
    // {Hero: ids, Value: how much harder they hit, in percent; below 0 softer}
    Value counter;
  };
  RestraintStageWidget(Client& client, Node& view, Data data);
};

}  // namespace qel
