#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/model/CampWarArmy.h"

namespace qel {

/// An army in three heads, its captain before the others, and its health.
class CampWarTeamIconWidget : public BaseWidget {
 public:
  using BaseWidget::BaseWidget;
  void updateView(const CampWarArmy& army);
};

}  // namespace qel
