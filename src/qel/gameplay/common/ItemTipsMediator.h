#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/ItemTipsView.h"

namespace qel {

class ItemTipsMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Reward& reward);
};

}  // namespace qel
