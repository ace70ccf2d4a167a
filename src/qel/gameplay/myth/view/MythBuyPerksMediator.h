#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/controller/MythSystem.h"

namespace qel {

/// Sells Moth Dust for diamonds, a few times in each run.
class MythBuyPerksMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void refresh();
  MythSystem& _system = get<MythSystem>();
};

}  // namespace qel
