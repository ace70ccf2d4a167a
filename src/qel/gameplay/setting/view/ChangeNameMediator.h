#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// A new nickname; the first one is free.
class ChangeNameMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void onRegister() override;
  void enterWithData();

 private:
  void onClickOk();
};

}  // namespace qel
