#pragma once

#include "qel/base/QelAreaViewMediator.h"

namespace qel {

/// The rules of the house, to be read before one ticks that one has.
class LoginAgreementMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData() {
    onTap("btn_back", [this] { dismiss(); });
  }
};

}  // namespace qel
