#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/battleguess/model/BattleGuessActivity.h"

namespace qel {

/// Base of the battle guessing's popups. They close when the activity ends and when a new day begins.
class BattleGuessPopup : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

 protected:
  /// Returns null and closes the popup when the activity is over.
  const BattleGuessActivity* begin(const std::string& activityId);
};

}  // namespace qel
