#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The rules of a game with a screen of its own before each play, line by line with a picture. Which lines is told by
/// the view's name.
class PlumberRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
