#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/autochess/view/AutoChessViews.h"

namespace qel {

/// Which card goes into a slot of the press.
class AutoChessComposePopupMediator : public AnsweringPopup<ChessCard> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const ChooseMaterial& data);

 private:
  std::vector<ChessCard> _offered;
};

}  // namespace qel
