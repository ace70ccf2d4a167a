#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Another name, for Prisms.
class ClubNameMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
