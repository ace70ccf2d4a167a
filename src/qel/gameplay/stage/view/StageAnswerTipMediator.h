#pragma once

#include <string_view>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

/// A question that somebody on the map asks. A wrong answer may be followed by another one, a right one is the last.
class StageAnswerTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const StageQuestion& data);
  /// Whether the player has found the right answer. `question` is its text key.
  static bool isAnswered(Client& client, std::string_view question);

 private:
  void choose(std::size_t choice);
  /// Removes the marks and the reply of the last try.
  void clearAnswer();

  StageQuestion _data;
  bool _answered = false;
};

}  // namespace qel
