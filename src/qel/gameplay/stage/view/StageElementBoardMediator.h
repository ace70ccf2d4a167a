#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

/// Explains something on the map; long texts scroll.
class StageElementBoardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

  void enterWithData(const StageElement& data) {
    setText("main.title", data.title);
    setText("main.board.text", text(data.text));
  }
};

}  // namespace qel
