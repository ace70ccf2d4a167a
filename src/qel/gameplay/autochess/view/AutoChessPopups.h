#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

/// What each boss brings, and which cards a run may end with.
class AutoChessRewardTipsMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

/// Which card goes into a slot of the press.
class AutoChessComposePopupMediator : public AnsweringPopup<ChessCard> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const ChooseMaterial& data);

 private:
  std::vector<ChessCard> _offered;
};

/// Sells another turn after the free ones.
class BattleChessBuyCardTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const BattleChessBuyCard& data);
};

}  // namespace qel
