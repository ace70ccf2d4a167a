#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Gives the club another name, for diamonds.
class ClubNameMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
