#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/LostFightView.h"

namespace qel {

/// The result of a lost fight, in the campaign or another mode: how much health the enemies had left, and what would
/// make the team stronger.
class NewStageLoseMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

  void enterWithData(const LostFight& data);
  void onTouchMaskLayer() override;

 private:
  std::string encouragement() const;
  void showStaminaBack();
  void showTips();
  void pointAtFirstTip();
  /// Goes back to the map, and from there to `way` if there is one.
  void leave(Route way = {});

  LostFight _data;
};

/// The enemies' health that is left, in percent for the bar. At least 1, because after a defeat some enemy still
/// stands.
double leftPercent(double hp, double hpTotal);

}  // namespace qel
