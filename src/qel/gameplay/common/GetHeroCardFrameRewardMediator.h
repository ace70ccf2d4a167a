#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/GetRewardView.h"

namespace qel {

/// Shows a head frame that is among the rewards, around the player's own head.
class GetHeroCardFrameRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowHero& data);
  void onRemove() override;

 private:
  ShowHero _data;
};

}  // namespace qel
