#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

/// Sells one more play of a game.
class ClubGameBuyTimesMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MiniGameId& data);

 private:
  void onClickBuy();
  std::string _game;
};

}  // namespace qel
