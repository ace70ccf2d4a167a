#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

/// Asks whether to turn one more reward card for diamonds, after the free ones.
class BattleChessBuyCardTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const BattleChessBuyCard& data);
};

}  // namespace qel
