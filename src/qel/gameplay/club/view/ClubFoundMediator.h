#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/api.h"

namespace qel {

/// A name and an emblem, and the house stands.
class ClubFoundMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void showIcon();
  int _icon = 1;
};

}  // namespace qel
