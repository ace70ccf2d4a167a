#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

/// Explains something on the map; long texts scroll.
class StageElementBoardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

  void enterWithData(const StageElement& data) {
    setText("main.title", data.title);
    std::string words = data.ruleList.empty() ? text(data.text) : "";
    for (const std::string& rule : data.ruleList) words += (words.empty() ? "" : "\n\n") + text(rule);
    setText("main.board.text", words);
  }
};

}  // namespace qel
