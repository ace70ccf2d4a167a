#pragma once

#include <string_view>

#include "qel/base/BaseWidget.h"

namespace qel {

/// What a card does, shown for as long as a finger rests on the card.
class BattleSkillInfoWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/BattleSkillInfo.csb";
  using BaseWidget::BaseWidget;

  /// `recipe` is what the card's star stands for, or 0.
  void show(std::string_view skill, int level, int recipe = 0);
};

}  // namespace qel
