#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/RewardBoxView.h"

namespace qel {

class RewardBoxMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const RewardBox& box);
};

}  // namespace qel
