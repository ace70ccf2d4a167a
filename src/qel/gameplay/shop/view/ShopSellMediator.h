#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Everything that nobody needs any more, and what it brings. All or nothing.
class ShopSellMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
