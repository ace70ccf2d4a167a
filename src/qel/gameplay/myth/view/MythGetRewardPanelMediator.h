#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/grid/GridPanels.h"

namespace qel {

/// Rewards that the player takes from a cell of the map.
class MythGetRewardPanelMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const GridPanel& data);
  void onTouchMaskLayer() override {}
  void onBack() override { child("main.btn_take").tap(); }

 private:
  void take(const GridPanel& data);
};

}  // namespace qel
