#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Sells all items that no hero needs any more, and shows the gold for them.
class ShopSellMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
