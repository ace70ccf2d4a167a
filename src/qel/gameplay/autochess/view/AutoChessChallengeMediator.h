#pragma once

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

/// The page with the next boss, the progress of the run, and the button that leads to the screen before a fight.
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
