#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

/// Offers factors by which the cards are narrowed. One at a time; none shows them all again.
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
