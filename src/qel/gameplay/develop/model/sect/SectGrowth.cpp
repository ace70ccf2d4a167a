/*
 * Works out what raising a catalog or a posture costs and the first reason that forbids it.
 * Nothing is stored here: levels and locks come from the synced sects, cool-downs from SectList
 * and conditions from Conditionkeeper, so each call answers for the present state. Whether the
 * player can also pay is asked separately, by passing the Bag to `possible`.
 */
#include "qel/gameplay/develop/model/sect/SectGrowth.h"

#include <algorithm>

#include "protocol/develop.h"
#include "qel/gameplay/condition/model/Conditionkeeper.h"

namespace qel {

using namespace protocol::develop;

bool SectGrowth::isReached(const Value& conditions) const {
  // An empty list counts as reached, so a row without conditions blocks nothing.
  const auto all = conditions.items();
  return std::ranges::all_of(all,
                             [this](const Value& one) { return _world.get<Conditionkeeper>().isConditionReach(one); });
}

bool SectGrowth::isOpen(const Sect& sect) const { return isReached(sect.config["UnlockCondition"]); }

GrowthStep SectGrowth::catalogStep(const Sect& sect) const {
  if (!isOpen(sect)) return {{}, kLocked};
  GrowthStep step{sect.catalog.getUpgradeCostItem()};
  // The first refusal that applies wins, and the costs stay in the step beside it.
  if (step.costs.empty())
    step.refusal = kLevelLimit;
  else if (_world.get<SectList>().secondsToRaise(sect.id) > 0)
    step.refusal = kCoolingDown;
  else if (!isReached(sect.catalog.getConfig()["CatalogCondition"]))
    step.refusal = kConditionMissing;
  return step;
}

bool SectGrowth::isInCatalog(const Sect& sect, const SectPosture& posture) const {
  const auto conditions = posture.getConfig()["UnlockCondition"].items();
  // Catalog level 3 meets a "CatalogLevel" of 3 but not one of 4.
  return std::ranges::all_of(conditions, [&](const Value& condition) {
    return sect.catalog.getLevel() >= condition["CatalogLevel"].integer();
  });
}

GrowthStep SectGrowth::postureStep(const SectPosture& posture) const {
  const SectList& sects = _world.get<SectList>();
  if (posture.getLock() == SectLockType::kLock) return {{}, kLocked};
  // A due quality is returned before cost, cool-down and conditions are looked at, so none of
  // these can hold it up.
  if (posture.getCurQualityUp()) return {};
  GrowthStep step{posture.getUpgradeCostItem()};
  // Null when no posture has this id; then there is no predecessor that must have left level 0.
  const SectPosture* previous = sects.getPostureById(posture.getConfig()["PrePosture"].view());
  if (step.costs.empty())
    step.refusal = kLevelLimit;
  else if (sects.secondsToRaise(posture.getId()) > 0)
    step.refusal = kCoolingDown;
  else if ((previous && previous->getLevel() == 0) || !isReached(posture.getLevelConfig()["LevelCondition"]))
    step.refusal = kConditionMissing;
  return step;
}

bool SectGrowth::canRaisePosture(const Sect& sect) const {
  return std::ranges::any_of(sect.postures,
                             [this](const auto& posture) { return postureStep(*posture).possible(_world.get<Bag>()); });
}

bool SectGrowth::canGrow(const Sect& sect) const {
  return catalogStep(sect).possible(_world.get<Bag>()) || canRaisePosture(sect);
}

const Sect& SectGrowth::nextToGrow() const {
  const auto& sects = _world.get<SectList>().getSects();
  auto next = std::ranges::find_if(sects, [this](const auto& sect) { return canRaisePosture(*sect); });
  // If the first sect can raise only its catalog and the second a posture, the pass above has
  // already picked the second.
  if (next == sects.end()) next = std::ranges::find_if(sects, [this](const auto& sect) { return canGrow(*sect); });
  // Needs at least one sect, since `front` of an empty vector is undefined.
  return next == sects.end() ? *sects.front() : **next;
}

GrowthStep SectGrowth::coolDownStep(std::string_view id) const {
  const SectList& sects = _world.get<SectList>();
  const Sect* sect = sects.getSectById(id);
  const SectPosture* posture = sects.getPostureById(id);
  if (!sect && !posture) return {{}, kBadRequest};
  // Without a running cool-down there is nothing to pay for.
  if (sects.secondsToRaise(id) <= 0) return {{}, kAlreadyDone};
  const SectCoolDown coolDown = sect ? sect->catalog.getCDData() : posture->getCDData();
  return {{{std::string(CurrencyIdKind::kDiamond), coolDown.cost}}};
}

}  // namespace qel
