#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The next hero present, and what it takes to get it.
class StageHeroPresentMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
