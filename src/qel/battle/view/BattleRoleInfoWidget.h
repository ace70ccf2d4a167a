#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/battle/view/BattleModel.h"

namespace qel {

/// Who a fighter is and what is on it, for as long as a finger rests there.
class BattleRoleInfoWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/BattleRoleInfo.csb";
  using BaseWidget::BaseWidget;

  void show(const BattleRoleModel& role, double time);
};

}  // namespace qel
