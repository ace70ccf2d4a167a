#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Who will come, and what it takes.
class StageHeroPresentMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
