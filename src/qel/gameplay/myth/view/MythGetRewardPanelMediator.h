#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/grid/GridPanels.h"

namespace qel {

/// Two moths bring what there is to be had.
class MythGetRewardPanelMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const GridPanel& data);
  void onTouchMaskLayer() override {}

 private:
  void take(const GridPanel& data);
};

}  // namespace qel
