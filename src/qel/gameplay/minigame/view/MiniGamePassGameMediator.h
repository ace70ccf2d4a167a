#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Celebrates that a game was won completely, and closes by itself.
class MiniGamePassGameMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override {}
};

}  // namespace qel
