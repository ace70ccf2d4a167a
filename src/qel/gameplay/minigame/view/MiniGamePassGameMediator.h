#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Everything is won: it shows that, and closes by itself.
class MiniGamePassGameMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override {}
};

}  // namespace qel
