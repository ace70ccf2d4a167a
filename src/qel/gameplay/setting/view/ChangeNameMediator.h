#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The popup for a new nickname.
class ChangeNameMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void onRegister() override;
  void enterWithData();

 private:
  void onClickOk();
};

}  // namespace qel
