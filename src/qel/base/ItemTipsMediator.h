/*
 * Declares the popup that describes one reward, whose data arrives through enterWithData when it
 * opens.
 */
#pragma once

#include "qel/base/ItemTipsView.h"
#include "qel/base/QelPopupViewMediator.h"

namespace qel {

class ItemTipsMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Reward& reward);
};

}  // namespace qel
