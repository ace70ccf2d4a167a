#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/GetRewardView.h"

namespace qel {

/// The popup for a head frame among the rewards. Shows the frame around the player's own head.
class GetHeroCardFrameRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowHero& data);
  void onRemove() override;

 private:
  ShowHero _data;
};

}  // namespace qel
