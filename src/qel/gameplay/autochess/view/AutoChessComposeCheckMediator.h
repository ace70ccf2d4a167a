#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

/// Lets the player choose one filter for his cards, or none.
class AutoChessComposeCheckMediator : public AnsweringPopup<ChessChecked> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData();

 private:
  void showCategory(ChessCategory category);
  void choose(const ChessCondition& factor);

  ChessCategory _category{};
  ChessCondition _chosen;
};

}  // namespace qel
