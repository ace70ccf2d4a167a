#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/heritage/view/HeritagePopups.h"

namespace qel {

/// How the halls work.
class HeritageHelpTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
