#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

/// The main screen of Cork Chess, with a page for the next boss and one for the player's cards.
class AutoChessMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowAutoChess& data);

 private:
  void showTab(AutoChessTab tab);
  void showProgress();
};

}  // namespace qel
