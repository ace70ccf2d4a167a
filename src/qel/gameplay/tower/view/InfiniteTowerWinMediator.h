#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/tower/view/TowerViews.h"

namespace qel {

/// The popup after a won fight, with its stars and rewards. Stars are drawn as hats.
class InfiniteTowerWinMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const TowerWin& data);
  void willBeClosed(Payload&) override;

 private:
  TowerWin _data;
};

}  // namespace qel
