#pragma once

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

/// The page of the next boss: who it is, how many follow, and the button that leads to the fight.
class AutoChessChallengeMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void enterWithData();

 private:
  void refresh();
  void showBossProgress(int now, int all);
  void onClickRule();
  void onClickChallenge();
};

}  // namespace qel
