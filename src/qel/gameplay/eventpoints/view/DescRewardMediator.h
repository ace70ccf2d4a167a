#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/eventpoints/api.h"

namespace qel {

/// The popup that shows what an event point gives, with a button to take it.
class DescRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const DescReward& data);

 private:
  void onClickGet();
  std::string _id;
};

}  // namespace qel
