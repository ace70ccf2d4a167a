#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The hero that the player gets next for progress in the campaign, and which point has to be passed for that.
class StageHeroPresentMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
