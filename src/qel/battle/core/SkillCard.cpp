/*
 * Works out a card's present cost and whether it can be played, asking the card's own state before
 * the fighter's.
 */
#include "qel/battle/core/SkillCard.h"

#include "qel/battle/core/Unit.h"

namespace qel {

double SkillCard::actualCost() const {
  return std::max(0.0, skill.cost + (actor.hasStatus(Status::Numbed) ? rules::kNumbedCost : 0));
}

// Energy isn't looked at here; SkillTask::consumeResource() refuses a card that is too dear.
Outcome SkillCard::checkAvailability() const {
  if (status != CardStatus::Normal) return refused("CardNotAvailable");
  if (isSealed()) return refused("CardSealed");
  return actor.canAct();
}

}  // namespace qel
