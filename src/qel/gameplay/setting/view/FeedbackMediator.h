#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Sends a message from the player to the people who run the game.
class FeedbackMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
