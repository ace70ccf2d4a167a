#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

/// What each boss brings, and which cards a run may end with.
class AutoChessRewardTipsMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
