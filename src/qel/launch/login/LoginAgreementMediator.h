#pragma once

#include "qel/base/QelAreaViewMediator.h"

namespace qel {

/// The text of the user agreement.
class LoginAgreementMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData() {
    onTap("btn_back", [this] { dismiss(); });
  }
};

}  // namespace qel
