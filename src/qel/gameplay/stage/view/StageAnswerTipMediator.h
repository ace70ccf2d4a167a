#pragma once

#include <string_view>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

/// A question beside a point of the map. After a wrong answer the player may answer again.
class StageAnswerTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const StageQuestion& data);
  /// Whether the player has found the right answer. `question` is its text key.
  static bool isAnswered(Client& client, std::string_view question);

 private:
  void choose(std::size_t choice);
  /// Takes no other answer after the chosen one, and lets the others fade; null lets the player answer again.
  void setAnswered(const Node* chosen);
  /// Removes the marks and the reply of the last answer.
  void clearAnswer();

  StageQuestion _data;
  // Whether the last answer was right, or was given just now, so that no other answer is taken.
  bool _answered = false;
};

}  // namespace qel
