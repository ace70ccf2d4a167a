/*
 * Works out what the next steps of a piece of equipment cost, whether they are allowed, and which
 * numbers refining or raising limits brings. Nothing is paid or changed here: the methods return
 * steps, levels or numbers, and applying them is up to the caller. The step methods report a
 * refusal, with 0 for none, and leave it to the caller to compare the costs with the bag. Each
 * price and its result pick slots through the same helper, so both concern the same slots. Only
 * refine and raiseLimits draw from the world's random numbers.
 */
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"
#include "qel/gameplay/develop/model/equip/EquipStepRow.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/Hero.h"

namespace qel {
namespace {

using namespace protocol::develop;

// One raise lifts a limit by this share at most, unless the slot's row has a LimitRefineConstant.
constexpr double kLargestRaise = 0.04;

// The factor depends on the hero who owns the piece and on the item that levels cost, not on the
// level, so callers fetch it once and apply it to many levels.
ConsumeFactor levelCostFactor(World& world, const HeroEquip& equip) {
  return ConsumeSystem(world).getHeroGrowUpConsume(ConsumeEffectType::kEquipLeveCost, equip.getOwner().getId(),
                                                   equip.getLevelUpCostId());
}

using Slots = std::vector<const EquipRefineSlot*>;

// Keeps the order of the piece's slots, which is also the order in which refined draws luck. The
// pointers belong to the piece and must not outlive its slots.
Slots rolledSlots(const HeroEquip& equip, const std::vector<std::string>& locked) {
  Slots rolled;
  for (const auto& slot : equip.getRefineSlotList())
    if (slot->canRefine() && !slot->isFull() && std::ranges::find(locked, slot->getSlotId()) == locked.end())
      rolled.push_back(slot.get());
  return rolled;
}

// A slot without an attribute is left out, so a slot has to be refined before its limit can rise.
Slots raisedSlots(const HeroEquip& equip) {
  Slots raised;
  for (const auto& slot : equip.getRefineSlotList())
    if (slot->canRefine() && slot->getAttribute().present() && !slot->isRefineLimitMax()) raised.push_back(slot.get());
  return raised;
}

/// Conditions ask for stars or a level of the piece itself.
bool meets(const HeroEquip& equip, const Value& condition) {
  return equip.getStar() >= condition["Star"].integer() && equip.getLevel() >= condition["Level"].integer();
}

}  // namespace

// Sums the prices at `from` up to `to` - 1, so 3 to 5 takes levels 3 and 4, and an empty range
// costs 0. The factor is applied to each level by itself, which matters for rounding: two prices
// of 15 with rate -0.1 give 13 + 13 = 26, not 27.
std::int64_t EquipGrowth::levelCosts(const HeroEquip& equip, int from, int to) const {
  const ConsumeFactor factor = levelCostFactor(_world, equip);
  std::int64_t sum = 0;
  for (int level = from; level < to; ++level) sum += factor.apply(equip.getUpLevelCost(level));
  return sum;
}

GrowthStep EquipGrowth::levelStep(const HeroEquip& equip) const {
  if (equip.getCurDevelopStage() != EquipDevelopStage::kLevel) return {{}, kLevelLimit};
  return {{{equip.getLevelUpCostId(), levelCosts(equip, equip.getLevel(), equip.getLevel() + 1)}}};
}

/// The next quality. Null for the highest quality, and as long as the player's level is too low for the next.
const EquipStepRow* EquipGrowth::nextQualityRow(const EquipStepRow& quality) const {
  // This test has to come before the lookup, as the highest quality names no row to look up.
  if (quality.nextQuality.empty()) return nullptr;
  const auto& next = _world.config().row<EquipStepRow>(quality.nextQuality);
  return next.playerLevelLimit <= _world.get<Player>().getLevel() ? &next : nullptr;
}

// Follows the chain of qualities until it ends or the player's level stops it, and takes the last
// level of the quality reached. Materials for the qualities on the way are not considered.
int EquipGrowth::levelLimit(const HeroEquip& equip) const {
  const EquipStepRow* quality = &_world.config().row<EquipStepRow>(equip.getQualityId());
  while (const EquipStepRow* next = nextQualityRow(*quality)) quality = next;
  return quality->level;
}

EquipGrowth::Levels EquipGrowth::allLevels(const HeroEquip& equip) const {
  Levels levels{equip.getLevel(), {}};
  const ConsumeFactor factor = levelCostFactor(_world, equip);
  const std::int64_t held = _world.get<Bag>().count(equip.getLevelUpCostId());
  // The end of the present quality, not levelLimit: this method never passes into the next
  // quality.
  const int cap = _world.config().row<EquipStepRow>(equip.getQualityId()).level;
  std::int64_t sum = 0;
  for (; levels.level < cap; ++levels.level) {
    const std::int64_t next = factor.apply(equip.getUpLevelCost(levels.level));
    // Stops at the first level that can't be paid. With 100 held and prices of 40, 50 and 60, two
    // levels are taken for 90.
    if (sum + next > held) break;
    sum += next;
  }
  levels.costs = merged({{equip.getLevelUpCostId(), sum}});
  return levels;
}

// Plays the raises through on copies of level and quality, one step per round. `spent` is shared
// by all pieces, so that two of them can't use the same items twice.
EquipGrowth::RaisedPieces EquipGrowth::raisedPieces(const Hero& hero, std::string_view first) const {
  struct Candidate {
    const HeroEquip* equip;
    RaisedPieces::Piece piece;
    Amounts next;
  };
  std::vector<Candidate> candidates;
  for (const auto& equip : hero.getEquips())
    candidates.push_back({equip.get(),
                          {equip->getLevel(), equip->getQualityId()},
                          nextStepCosts(*equip, equip->getLevel(), equip->getQualityId())});
  // Moves `first` to the front and keeps the order of the rest. The search below replaces its
  // choice only for a strictly lower level, so the front one wins a tie.
  std::ranges::stable_partition(candidates, [first](const Candidate& one) { return one.equip->getId() == first; });
  const Bag& bag = _world.get<Bag>();
  std::map<std::string, std::int64_t> spent;
  const auto isPaid = [&](const Amount& cost) { return spent[cost.id] + cost.amount <= bag.count(cost.id); };
  RaisedPieces result;
  while (true) {
    Candidate* lowest = nullptr;
    // A piece that can't pay or can't go on is passed over, and the others continue, since they
    // may need other items. With levels 4 and 6, the first piece gets all steps until it reaches 6
    // or gets stuck.
    for (Candidate& one : candidates)
      if ((!lowest || one.piece.level < lowest->piece.level) && !one.next.empty() &&
          std::ranges::all_of(one.next, isPaid))
        lowest = &one;
    if (!lowest) break;
    for (const Amount& cost : lowest->next) spent[cost.id] += cost.amount;
    auto& [equip, piece, next] = *lowest;
    const auto& quality = _world.config().row<EquipStepRow>(piece.qualityId);
    // A step raises either the level or the quality, never both. The last branch is reached only
    // with a next quality, because nextStepCosts gives no price without one and such a piece isn't
    // chosen.
    if (piece.level < quality.level)
      ++piece.level;
    else
      piece.qualityId = quality.nextQuality;
    next = nextStepCosts(*equip, piece.level, piece.qualityId);
    result.pieces[equip->getId()] = piece;
  }
  // Merely asking isPaid about an item leaves an entry of 0 in the map, which must not show up as
  // a cost.
  for (const auto& [id, amount] : spent)
    if (amount > 0) result.costs.push_back({id, amount});
  return result;
}

/// The price of the piece's next step at this level and quality: a level, or the next quality at the end of this one.
/// Empty when the piece can't go on.
Amounts EquipGrowth::nextStepCosts(const HeroEquip& equip, int level, const std::string& qualityId) const {
  // The items for a new quality stand in the row of the quality that is left, not of the one that
  // is reached.
  const auto& quality = _world.config().row<EquipStepRow>(qualityId);
  if (level < quality.level) return {{equip.getLevelUpCostId(), levelCosts(equip, level, level + 1)}};
  return nextQualityRow(quality) ? quality.itemList : Amounts();
}

GrowthStep EquipGrowth::qualityStep(const HeroEquip& equip) const {
  const EquipDevelopStage stage = equip.getCurDevelopStage();
  // The costs are filled in even when the step is refused, so they can still be shown and
  // qualityStepByDiamond can work on them.
  GrowthStep step{equip.getCostItemByQuality(), 0};
  if (stage == EquipDevelopStage::kMaxQuality || equip.getNextQualityId().empty())
    step.refusal = kLevelLimit;
  else if (stage == EquipDevelopStage::kLevel)
    step.refusal = kConditionMissing;
  else if (_world.get<Player>().getLevel() <
           _world.config().row<EquipStepRow>(equip.getNextQualityId()).playerLevelLimit)
    step.refusal = kConditionMissing;
  return step;
}

// Keeps the refusal of qualityStep and changes only the costs. For 10 of an item with 7 held and a
// "Value" of 0.5, the 3 missing ones are worth 1.5, so the price becomes 7 of the item and 2
// diamonds. Currencies are not replaced and stay due in full.
GrowthStep EquipGrowth::qualityStepByDiamond(const HeroEquip& equip) const {
  GrowthStep step = qualityStep(equip);
  double worth = 0;
  for (Amount& cost : step.costs) {
    if (Item::isCurrency(cost.id)) continue;
    // Without the lower bound of 0, a surplus of one material would make up for the lack of
    // another.
    const std::int64_t missing = std::max<std::int64_t>(cost.amount - _world.get<Bag>().count(cost.id), 0);
    worth += static_cast<double>(missing) * _world.config().row<"Item">(cost.id)["Value"].number();
    cost.amount -= missing;
  }
  // Parts of a diamond are rounded up.
  const auto diamonds = static_cast<std::int64_t>(-floorFixed(-worth));
  step.costs.push_back({std::string(CurrencyIdKind::kDiamond), diamonds});
  step.costs = merged(step.costs);
  return step;
}

GrowthStep EquipGrowth::starStep(const HeroEquip& equip) const {
  if (equip.isMaxStar()) return {{}, kLevelLimit};
  return {equip.getUpStarCost(), meets(equip, equip.getUpStarLimit()) ? 0 : kConditionMissing};
}

// Compares the present base attributes with those at one star more, with level and quality
// unchanged. A star that opens a refine slot counts even if these are equal.
bool EquipGrowth::recommendsStar(const HeroEquip& equip) const {
  if (!starStep(equip).possible(_world.get<Bag>())) return false;
  return equip.getNextRefineStar() > 0 ||
         equip.getBaseAttrList() != HeroEquipAttribute::getAttrList(_world, equip.getId(), equip.getStar() + 1,
                                                                    equip.getLevel(), equip.getQualityId());
}

GrowthStep EquipGrowth::evolveStep(const HeroEquip& equip) const {
  if (equip.isMaxEvolve()) return {{}, kLevelLimit};
  return {equip.getUpEvolveCost(), meets(equip, equip.getUpEvolveLimit()) ? 0 : kConditionMissing};
}

GrowthStep EquipGrowth::refineStep(const HeroEquip& equip, bool special, const std::vector<std::string>& locked) const {
  // The price goes by the slots that will be rolled: of four open slots with one locked and one
  // full, two are paid for.
  const int count = static_cast<int>(rolledSlots(equip, locked).size());
  if (count == 0) return {{}, kLocked};
  if (special) return {merged({equip.getRefineHeightItemCost(count), equip.getRefineDiamondCost(count)})};
  return {merged({equip.getRefineItemCost(count), equip.getRefineGoldCost(count)})};
}

EquipGrowth::Refined EquipGrowth::refine(const HeroEquip& equip, bool special,
                                         const std::vector<std::string>& locked) const {
  return refined(equip, special, locked, [this] { return _world.random().rand(); });
}

EquipGrowth::Refined EquipGrowth::refineAtBest(const HeroEquip& equip, bool special,
                                               const std::vector<std::string>& locked) const {
  return refined(equip, special, locked, [] { return 1.0; });
}

// Makes one draw of luck per rolled slot, in slot order. With an interval from -2 to 6, luck of
// 0.5 rolls 2; at a rate of 5 this adds 10, so 40 becomes 50, or 45 if that is the slot's limit.
// The results are whole new numbers, not differences.
EquipGrowth::Refined EquipGrowth::refined(const HeroEquip& equip, bool special, const std::vector<std::string>& locked,
                                          const std::function<double()>& luck) const {
  Refined numbers;
  for (const EquipRefineSlot* slot : rolledSlots(equip, locked)) {
    const auto rule = slot->getConfig();
    const Value& interval = (special ? rule["SpecialAttrRefineInterval"] : rule["AttrRefineInterval"]);
    const double rate = (special ? rule["SpecialAttrLimitConstantRate"] : rule["AttrLimitConstantRate"]).number() *
                        (special ? rule["SpecialAttrRefineConstant"] : rule["AttrRefineConstant"]).number(1);
    const double low = interval.at(0).number(), high = interval.at(1).number();
    const double roll = low + (high - low) * luck();
    // A slot that was never refined starts from its row's "Initialvalue".
    const double now = slot->getAttribute().num.value_or(rule["Initialvalue"].number());
    numbers[slot->getSlotId()] = std::clamp(now + roll * rate, 0.0, slot->getRefineLimit());
  }
  return numbers;
}

GrowthStep EquipGrowth::limitStep(const HeroEquip& equip) const {
  // The results of the last raise must be saved or thrown away first, or another raise would overwrite them.
  for (const auto& slot : equip.getRefineSlotList())
    if (slot->getLimitAttribute().limit.has_value()) return {{}, kAlreadyDone};
  // Asks for the same slots that raisedLimits will raise, so nobody pays for a raise without any
  // effect.
  if (raisedSlots(equip).empty()) return {{}, kLevelLimit};
  return {merged({equip.getRefineLimitGoldCost(), equip.getRefineLimitItemCost()})};
}

EquipGrowth::Refined EquipGrowth::raiseLimits(const HeroEquip& equip) const {
  return raisedLimits(equip, [this] { return _world.random().rand(); });
}

EquipGrowth::Refined EquipGrowth::raiseLimitsAtBest(const HeroEquip& equip) const {
  return raisedLimits(equip, [] { return 1.0; });
}

// Adds one raise to what the slot has gained so far, with nothing counting as 0. For a refine
// limit of 200, a constant of 0.04 and luck of 0.5, the raise is 4, so an earlier 10 becomes 14.
EquipGrowth::Refined EquipGrowth::raisedLimits(const HeroEquip& equip, const std::function<double()>& luck) const {
  Refined limits;
  for (const EquipRefineSlot* slot : raisedSlots(equip)) {
    const double share = slot->getConfig()["LimitRefineConstant"].number(kLargestRaise) * luck();
    // At least the smallest number that screens show, so that the player sees a gain.
    const double raise = std::max(slot->getRefineLimit() * share, slot->smallestShown());
    // The cap comes last, so close to the highest raise the gain can be smaller than the smallest
    // number shown.
    limits[slot->getSlotId()] = std::min(slot->getAttribute().limit.value_or(0) + raise, slot->getHighestRaise());
  }
  return limits;
}

}  // namespace qel
