#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/practice/api.h"

namespace qel {

/// The popup with the explanations of a lesson, line by line.
class StagePracticeHelpTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenPractice& data);
};

}  // namespace qel
