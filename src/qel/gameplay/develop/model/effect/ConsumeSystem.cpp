/*
 * Adds up special effects into changes of prices and yields. The lookups by consume type hand a
 * filter to getConsumeFactor, which walks the list from HeroAttributes once and sums what fits;
 * the caller then runs the resulting ConsumeFactor over an amount with apply. Nothing is cached
 * here, so a factor holds for the effects at the time of the call and has to be asked for again
 * after they change.
 */
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"

#include <algorithm>
#include <stdexcept>

#include "common/Number.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/hero/HeroAttributes.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"

namespace qel {
namespace {

// The types that getHeroGrowUpConsume accepts. A new price of hero growth has to be listed here,
// or asking for it throws.
constexpr std::string_view kHeroGrowth[] = {ConsumeEffectType::kHeroLevelCost, ConsumeEffectType::kHeroQualityCost,
                                            ConsumeEffectType::kHeroStarCost,  ConsumeEffectType::kEquipLeveCost,
                                            ConsumeEffectType::kHeroSkillCost, ConsumeEffectType::kHeroBuyExpItemCost};

/// Whether one entry of the effect's group matches: heroes by flag, a stage, an activity, or "ALL".
bool concerns(const SpecialEffect& effect, const std::function<bool(std::string_view)>& matches) {
  // One match is enough, so an effect that names several fitting groups still counts once. An
  // empty list matches nothing.
  for (const Value& one : effect.parameter["subSystem"].items())
    if (matches(one.view())) return true;
  return false;
}

bool isFor(const SpecialEffect& effect, std::string_view itemId) {
  return effect.parameter["itemType"].view() == itemId;
}

}  // namespace

std::int64_t ConsumeFactor::apply(std::int64_t amount) const {
  // The share comes first, then the fixed number, and rounding last: 255 with rate -0.1 and custom
  // 5 gives 229.5 + 5 = 234.5, so 234.
  return static_cast<std::int64_t>(std::max(0.0, floorFixed(static_cast<double>(amount) * (1 + rate) + custom)));
}

const std::vector<SpecialEffect>& ConsumeSystem::effects() const { return _world.get<HeroAttributes>().allSpecials(); }

ConsumeFactor ConsumeSystem::getConsumeFactor(std::string_view consumeType, const Filter& filter) const {
  ConsumeFactor factor;
  for (const SpecialEffect& effect : effects()) {
    if (effect.effectType != SpecialEffectType::kConsume || effect.parameter["consumeType"].view() != consumeType)
      continue;
    // Only "rate" goes to the share; any other value of "as" counts as a fixed number. Shares add
    // up and don't compound: -0.1 and -0.2 make -0.3.
    if (filter && !filter(effect)) continue;
    (effect.parameter["as"].view() == "rate" ? factor.rate : factor.custom) += effect.number;
  }
  return factor;
}

ConsumeFactor ConsumeSystem::getHeroGrowUpConsume(std::string_view consumeType, std::string_view heroId,
                                                  std::string_view itemId) const {
  if (std::find(std::begin(kHeroGrowth), std::end(kHeroGrowth), consumeType) == std::end(kHeroGrowth))
    throw std::logic_error(std::string(consumeType) + "is not in HeroConsumeEffectType");
  const auto& flags = _world.get<PrototypeFactory>().getHeroPrototype(heroId).getFlagMap();
  return getConsumeFactor(consumeType, [&](const SpecialEffect& effect) {
    return isFor(effect, itemId) &&
           concerns(effect, [&](std::string_view group) { return group == "ALL" || flags.contains(group); });
  });
}

ConsumeFactor ConsumeSystem::getStageProduce(std::string_view stageId, std::string_view itemId) const {
  return getConsumeFactor(ConsumeEffectType::kStageProduce, [&](const SpecialEffect& effect) {
    return isFor(effect, itemId) &&
           concerns(effect, [&](std::string_view stage) { return stage == "ALL" || stage == stageId; });
  });
}

ConsumeFactor ConsumeSystem::getProduce(std::string_view consumeType, std::string_view itemId) const {
  return getConsumeFactor(consumeType, [&](const SpecialEffect& effect) { return isFor(effect, itemId); });
}

ConsumeFactor ConsumeSystem::getActivityConsume(std::string_view activityId) const {
  // Unlike for heroes and stages, "ALL" has no special meaning here, and the item isn't checked.
  return getConsumeFactor(ConsumeEffectType::kActivity, [&](const SpecialEffect& effect) {
    return concerns(effect, [&](std::string_view activity) { return activity == activityId; });
  });
}

int ConsumeSystem::getPowerAddTime() const {
  double times = 0;
  for (const SpecialEffect& effect : effects())
    if (effect.effectType == SpecialEffectType::kPowerTimes) times += effect.number;
  // Cut to a whole number only after the sum, so two effects of 0.5 give one more time.
  return static_cast<int>(times);
}

double ConsumeSystem::getBasePower(double energy, std::string_view environment) const {
  for (const SpecialEffect& effect : effects())
    if (effect.effectType == SpecialEffectType::kEnergy)
      if (const std::string_view where = effect.parameter["effectEvn"].view(); where == "ALL" || where == environment)
        energy += effect.number;
  return energy;
}

}  // namespace qel
