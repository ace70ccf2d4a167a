#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

/// Cork Chess: the café table with its bosses, and the player's cards.
class AutoChessMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowAutoChess& data);

 private:
  void showTab(AutoChessTab tab);
  void showProgress();
};

}  // namespace qel
