#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

/// Today's gains of a game, above what it pays at most.
class MiniGameRewardTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MiniGameRewardTip& data) {
    fill("main.reward", data.reward);
    fill("main.rewardLimit", data.rewardLimit);
  }

 private:
  void fill(std::string_view path, const Amounts& amounts);
};

}  // namespace qel
