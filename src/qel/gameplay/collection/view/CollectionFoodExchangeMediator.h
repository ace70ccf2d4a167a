#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/collection/view/CollectionViews.h"

namespace qel {

/// Lists all foods that the player can get in exchange for other items.
class CollectionFoodExchangeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
