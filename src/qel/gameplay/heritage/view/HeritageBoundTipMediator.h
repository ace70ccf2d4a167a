#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/heritage/view/HeritagePopups.h"

namespace qel {

class GrowthCostsWidget;
class StrengthWidget;

/// Unlocks the skill of a hall and raises it by the worth of its masks.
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
