#include "qel/gameplay/develop/model/equip/EquipGrowth.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/effect/ConsumeEffects.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/Hero.h"

namespace qel {
namespace {

using namespace protocol::develop;

// One raise lifts a limit by this share of it at most.
constexpr double kLargestRaise = 0.04;

}  // namespace

std::int64_t EquipGrowth::levelCost(const HeroEquip& equip, int level) const {
  return ConsumeEffects(_world)
      .getHeroGrowUpConsume(ConsumeEffectType::kEquipLeveCost, equip.getOwner().getId(), equip.getLevelUpCostId())
      .apply(equip.getUpLevelCost(level));
}

GrowthStep EquipGrowth::levelStep(const HeroEquip& equip) const {
  if (equip.getCurDevelopStage() != EquipDevelopStage::kLevel) return {{}, kLevelLimit};
  return {{{equip.getLevelUpCostId(), levelCost(equip, equip.getLevel())}}};
}

EquipGrowth::Levels EquipGrowth::allLevels(const HeroEquip& equip) const {
  Levels levels{equip.getLevel(), {}};
  const std::int64_t held = _world.get<Bag>().count(equip.getLevelUpCostId());
  const int cap = static_cast<int>(equip.getQualityConfig()["Level"].integer());
  std::int64_t sum = 0;
  for (; levels.level < cap; ++levels.level) {
    const std::int64_t next = levelCost(equip, levels.level);
    if (sum + next > held) break;
    sum += next;
  }
  levels.costs = merged({{equip.getLevelUpCostId(), sum}});
  return levels;
}

GrowthStep EquipGrowth::qualityStep(const HeroEquip& equip) const {
  const EquipDevelopStage stage = equip.getCurDevelopStage();
  GrowthStep step{equip.getCostItemByQuality(), 0};
  if (stage == EquipDevelopStage::kMaxQuality || equip.getNextQualityId().empty())
    step.refusal = kLevelLimit;
  else if (stage == EquipDevelopStage::kLevel)
    step.refusal = kConditionMissing;
  else if (_world.get<Player>().getLevel() <
           _world.config()
               .getDataByNameIdAndKey("HeroEquipQuality", equip.getNextQualityId(), "PlayerLevelLimit")
               .integer())
    step.refusal = kConditionMissing;
  return step;
}

bool EquipGrowth::meets(const HeroEquip& equip, const Value& condition) const {
  for (const auto& [kind, number] : condition.members()) {
    const int has = kind == "Star" ? equip.getStar() : kind == "Level" ? equip.getLevel() : equip.getOwner().getLevel();
    if (has < number.integer()) return false;
  }
  return true;
}

GrowthStep EquipGrowth::starStep(const HeroEquip& equip) const {
  if (equip.isMaxStar()) return {{}, kLevelLimit};
  return {equip.getUpStarCost(), meets(equip, equip.getUpStarLimit()) ? 0 : kConditionMissing};
}

GrowthStep EquipGrowth::evolveStep(const HeroEquip& equip) const {
  if (equip.isMaxEvolve()) return {{}, kLevelLimit};
  return {equip.getUpEvolveCost(), meets(equip, equip.getUpEvolveLimit()) ? 0 : kConditionMissing};
}

std::vector<const EquipRefineSlot*> EquipGrowth::openSlots(const HeroEquip& equip,
                                                           const std::vector<std::string>& locked) const {
  std::vector<const EquipRefineSlot*> open;
  for (const auto& slot : equip.getRefineSlotList())
    if (slot->isUnlocked() && std::find(locked.begin(), locked.end(), slot->getSlotId()) == locked.end())
      open.push_back(slot.get());
  return open;
}

GrowthStep EquipGrowth::refineStep(const HeroEquip& equip, bool special, const std::vector<std::string>& locked) const {
  const int count = static_cast<int>(openSlots(equip, locked).size());
  if (count == 0) return {{}, kLocked};
  if (special) return {merged({equip.getRefineHeightItemCost(count), equip.getRefineDiamondCost(count)})};
  return {merged({equip.getRefineItemCost(count), equip.getRefineGoldCost(count)})};
}

std::map<std::string, RefineAttr> EquipGrowth::refine(const HeroEquip& equip, bool special,
                                                      const std::vector<std::string>& locked) const {
  std::map<std::string, RefineAttr> results;
  for (const EquipRefineSlot* slot : openSlots(equip, locked)) {
    const Value& rule = slot->getConfig();
    const Value& interval = rule[special ? "SpecialAttrRefineInterval" : "AttrRefineInterval"];
    const double rate = rule[special ? "SpecialAttrLimitConstantRate" : "AttrLimitConstantRate"].number() *
                        rule[special ? "SpecialAttrRefineConstant" : "AttrRefineConstant"].number(1);
    const double low = interval.at(0).number(), high = interval.at(1).number();
    const double roll = low + (high - low) * _world.random().rand();
    RefineAttr result = slot->getAttribute();
    const double now = result.num.value_or(rule["Initialvalue"].number());
    result.num = std::clamp(now + roll * rate, 0.0, std::max(slot->getRefineLimit(), 0.0));
    results[slot->getSlotId()] = result;
  }
  return results;
}

GrowthStep EquipGrowth::limitStep(const HeroEquip& equip, bool withItems,
                                  const std::vector<std::string>& locked) const {
  const auto open = openSlots(equip, locked);
  if (open.empty()) return {{}, kLocked};
  const auto atMost = [](const EquipRefineSlot* slot) { return slot->isRefineLimitMax(); };
  if (std::all_of(open.begin(), open.end(), atMost)) return {{}, kLevelLimit};
  const int lockCount = std::max(1, static_cast<int>(locked.size()));
  return {{withItems ? equip.getRefineLimitItemCost(lockCount) : equip.getRefineLimitGoldCost(lockCount)}};
}

std::map<std::string, RefineAttr> EquipGrowth::raiseLimits(const HeroEquip& equip,
                                                           const std::vector<std::string>& locked) const {
  std::map<std::string, RefineAttr> results;
  for (const EquipRefineSlot* slot : openSlots(equip, locked)) {
    if (slot->isRefineLimitMax()) continue;
    RefineAttr result = slot->getAttribute();
    const double raise = slot->getRefineLimit() * kLargestRaise * _world.random().rand();
    result.limit = result.limit.value_or(0) + std::min(raise, slot->getHighestLimit() - slot->getRefineLimit());
    results[slot->getSlotId()] = result;
  }
  return results;
}

}  // namespace qel
