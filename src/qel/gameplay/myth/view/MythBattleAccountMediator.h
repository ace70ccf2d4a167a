#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

/// After a lost fight: how many enemies are left, and with how much health.
class MythBattleAccountMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MythAccount& data);
  void onTouchMaskLayer() override {}
  void onBack() override { child("main.btn_ok").tap(); }
};

}  // namespace qel
