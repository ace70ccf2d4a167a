#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// How the map is played, in five sentences.
class MythRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
