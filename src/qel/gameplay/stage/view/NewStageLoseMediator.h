#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/LostFightView.h"

namespace qel {

/// A lost fight, of the campaign or another mode: how close it was, and what would make the team stronger.
class NewStageLoseMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

  void enterWithData(const LostFight& data);
  void onTouchMaskLayer() override;

 private:
  std::string comfort() const;
  void showPep();
  void showTips();
  void pointAtFirst();
  /// To the map, and from there on.
  void leave(Route way = {});

  LostFight _data;
};

/// What the opponents have left, in percent as the bar shows it: never nothing while they stand.
double leftPercent(double hp, double hpTotal);

}  // namespace qel
