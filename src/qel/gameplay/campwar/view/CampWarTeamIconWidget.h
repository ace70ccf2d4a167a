#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/model/CampWarArmy.h"

namespace qel {

/// The heads of an army's heroes, the leading one in front, and the army's health.
class CampWarTeamIconWidget : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;
  void updateView(const CampWarArmy& army);
};

}  // namespace qel
