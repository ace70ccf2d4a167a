#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The rules of Pipes or of Sarvik's Run, each with a picture. The view's name tells which game it is.
class PlumberRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
