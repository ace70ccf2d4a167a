/*
 * Finds the activity for a guessing popup and ties the popup's life to it; a null result means
 * close() has already been called, so callers must stop there.
 */
#include "qel/gameplay/battleguess/view/BattleGuessPopup.h"

#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/battleguess/api.h"

namespace qel {

const BattleGuessActivity* BattleGuessPopup::begin(const std::string& activityId) {
  mapEvent(EVT_BATTLE_GUESS_RESET, [this](const None&) { close(); });
  mapEvent<ActivityEvent>(EVT_ACTIVITY_CLOSE, [this, activityId](const ActivityEvent& event) {
    if (event.activityId == activityId) close();
  });
  const auto* activity = dynamic_cast<const BattleGuessActivity*>(get<ActivitySystem>().getActivityById(activityId));
  if (!activity) close();
  return activity;
}

}  // namespace qel
