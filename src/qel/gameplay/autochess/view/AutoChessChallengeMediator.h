#pragma once

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

/// Who sits at the table, how many are still to come, and the way to it.
class AutoChessChallengeMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void enterWithData();

 private:
  void refresh();
  void showGlasses(int now, int all);
  void onClickRule();
  void onClickChallenge();
};

}  // namespace qel
