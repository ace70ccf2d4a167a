#pragma once

#include "common/Value.h"
#include "qel/base/BaseWidget.h"

namespace qel {

/// Whom a place suits, or doesn't: up to three heads and what it means for them.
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
