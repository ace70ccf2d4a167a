#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/TextBoardView.h"

namespace qel {

/// The popup that shows a longer text, which scrolls.
class StageElementBoardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

  void enterWithData(const TextBoard& data) {
    setText("main.title", data.title);
    setText("main.board.text", text(data.text));
  }
};

}  // namespace qel
