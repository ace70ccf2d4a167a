#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/GetRewardView.h"

namespace qel {

/// A frame among the rewards, around the head that is going to wear it.
class GetHeroCardFrameRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowHero& data);
  void onRemove() override;

 private:
  ShowHero _data;
};

}  // namespace qel
