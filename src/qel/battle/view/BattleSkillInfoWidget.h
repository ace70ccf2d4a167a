#pragma once

#include <string_view>

#include "qel/base/BaseWidget.h"

namespace qel {

/// What a card does, for as long as a finger rests on it.
class BattleSkillInfoWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/BattleSkillInfo.csb";
  using BaseWidget::BaseWidget;

  void show(std::string_view skill, int level);
};

}  // namespace qel
