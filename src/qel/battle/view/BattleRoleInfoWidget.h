#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/battle/view/BattleModel.h"

namespace qel {

/// A fighter's name, health and buffs, shown for as long as a finger rests on the fighter.
class BattleRoleInfoWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/BattleRoleInfo.csb";
  using BaseWidget::BaseWidget;

  void show(const BattleRoleModel& role, double time);
};

}  // namespace qel
