#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// A few lines from the player to whoever runs the theatre.
class FeedbackMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
