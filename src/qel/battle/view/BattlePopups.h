#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/battle/view/BattleEndView.h"

namespace qel {

class BattlePauseMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const BattlePause& data);
};

class BattleResultMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const BattleResultCard& data);
  void onTouchMaskLayer() override {}
};

}  // namespace qel
