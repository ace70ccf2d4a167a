#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

/// Lets the player choose a card as material for one slot.
class AutoChessComposePopupMediator : public AnsweringPopup<ChessCard> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const ChooseMaterial& data);

 private:
  std::vector<ChessCard> _offered;
};

}  // namespace qel
