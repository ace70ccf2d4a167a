#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

/// What a game has paid today, and the most that it pays.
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
