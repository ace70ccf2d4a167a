#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/collection/view/CollectionViews.h"

namespace qel {

/// The kitchen window: every Treat that can be had for something else.
class CollectionFoodExchangeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
