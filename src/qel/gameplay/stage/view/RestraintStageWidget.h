#pragma once

#include "common/Value.h"
#include "qel/base/BaseWidget.h"

namespace qel {

/// Shows which heroes do more or less damage at a point, with up to three portraits, and by how much.
class RestraintStageWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/RestraintStagePanel.csb";
  struct Data {
    // {Hero: ids, Value: how much more damage they do, in percent; below 0 for less}
    Value counter;
  };
  RestraintStageWidget(Client& client, Node& view, Data data);
};

}  // namespace qel
