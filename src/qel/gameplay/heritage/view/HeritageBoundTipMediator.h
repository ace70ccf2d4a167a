#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/heritage/view/HeritagePopups.h"

namespace qel {

class GrowthCostsWidget;
class StrengthWidget;

/// Unlocks and raises the skill of a hall. Each level needs masks of a higher total value in the hall.
class HeritageBoundTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenHall& data);

 private:
  void refresh();
  void onClickUp();
  std::string _hallId;
  GrowthCostsWidget* _costs = nullptr;
  StrengthWidget* _strength = nullptr;
};

}  // namespace qel
