/*
 * Gathers what a raise of a piece's refine limits would do now. EquipGrowth gives two forecasts by
 * slot id, the best numbers that refining reaches and the best limits that a raise reaches, and
 * the loop joins them with the unlocked slots that show an attribute.
 */
#include "qel/gameplay/equip/controller/RefineLimitOffer.h"

#include <algorithm>

#include "protocol/develop.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"

namespace qel {

RefineLimitOffer RefineLimitOffer::of(World& world, const HeroEquip& equip) {
  const EquipGrowth growth(world);
  const EquipGrowth::Refined numbers = growth.refineAtBest(equip, true, {}), raises = growth.raiseLimitsAtBest(equip);
  RefineLimitOffer offer;
  offer.isEarly = !raises.empty();
  for (const auto& slot : equip.getRefineSlotList()) {
    if (!slot->isUnlocked() || slot->getShowAttrType().empty()) continue;
    Limit limit{.attrType = slot->getShowAttrType(),
                .showType = slot->getAddEquipAttr(),
                .number = slot->getAttribute().num.value_or(0),
                .limit = slot->getRefineLimit(),
                .isHighest = slot->canRefine() && slot->isRefineLimitMax(),
                .isRebornLocked = !slot->canRefine()};
    if (const auto raise = raises.find(slot->getSlotId()); raise != raises.end()) {
      // The forecast holds the new limit, not the rise: 120 over a limit of 100 makes 20. A
      // smallest step of 25 would then be cut to 20, so the least never exceeds the most.
      limit.mostRaise = raise->second - slot->getAttribute().limit.value_or(0);
      limit.leastRaise = std::min(limit.mostRaise, slot->smallestShown());
      // Refining leaves out numbers that are at their limit already.
      const auto number = numbers.find(slot->getSlotId());
      if (number == numbers.end() || number->second >= limit.limit) offer.isEarly = false;
    }
    offer.limits.push_back(std::move(limit));
  }
  offer.costs = merged({equip.getRefineLimitGoldCost(), equip.getRefineLimitItemCost()});
  // Zero means that the step isn't refused, so the refusal stays None.
  const int refusal = growth.limitStep(equip).refusal;
  if (refusal == protocol::develop::kAlreadyDone)
    offer.refusal = Refusal::Unsaved;
  else if (refusal)
    offer.refusal =
        std::ranges::any_of(offer.limits, &Limit::isRebornLocked) ? Refusal::RebornLock : Refusal::NothingToRaise;
  return offer;
}

}  // namespace qel
