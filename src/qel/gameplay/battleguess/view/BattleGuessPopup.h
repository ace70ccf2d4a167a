#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/battleguess/model/BattleGuessActivity.h"

namespace qel {

/// Base of the popups, which close with their activity and with each new day.
class BattleGuessPopup : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

 protected:
  /// Null, and closed, when it is over.
  const BattleGuessActivity* begin(const std::string& activityId);
};

}  // namespace qel
