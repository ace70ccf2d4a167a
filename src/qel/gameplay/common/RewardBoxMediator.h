#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/RewardBoxView.h"

namespace qel {

class RewardBoxMediator : public AnsweringPopup<RewardBoxAnswer> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const RewardBox& box);
};

}  // namespace qel
