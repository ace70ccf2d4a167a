/*
 * Answers what each step of a hero's growth costs, whether it is allowed and what comes out, by
 * reading config tables, constants, the bag and the player's data. The methods are const and
 * change none of these: the caller takes the costs and writes the results. A step comes back as a
 * GrowthStep, whose refusal stays 0 when the step is allowed. Whether the bag covers the costs
 * isn't part of the refusal; only quickSkills stops where the bag can't pay. Prices go through
 * ConsumeSystem where effects of the player may alter them.
 */
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/hero/InnerAttr.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"

namespace qel {
namespace {

using namespace protocol::develop;

std::string pieceIdOf(RowOf<"HeroBase"> hero) { return hero["ItemId"].text(); }

}  // namespace

Value HeroGrowth::newHero(std::string_view heroId) const {
  const auto config = _world.config().requireRow<"HeroBase">(heroId);
  return Value::map({{"level", 1},
                     {"exp", 0},
                     {"expPool", 0},
                     {"star", config["BaseStar"].integer(1)},
                     {"quality", config["BaseQuality"].integer(10)}});
}

Amount HeroGrowth::composeCost(std::string_view heroId) const {
  const auto config = _world.config().requireRow<"HeroBase">(heroId);
  return {pieceIdOf(config), config["CombineCost"].integer()};
}

// Half the composing cost, rounded down but at least 1: a hero made from 25 pieces is worth 12,
// one made from a single piece still 1.
Amount HeroGrowth::piecesForOwned(std::string_view heroId) const {
  Amount worth = composeCost(heroId);
  worth.amount = std::max<std::int64_t>(worth.amount / 2, 1);
  return worth;
}

// A next star cost of 0 means that there is no further star, the same reading as in starStep. Only
// then does the need for masks count, and forStar tells the caller which of the two it got.
HeroGrowth::PiecesNeeded HeroGrowth::piecesNeeded(const Hero& hero) const {
  if (const std::int64_t star = hero.getNextStarCost(); star > 0) return {star, true};
  return {_world.get<HeritageHallList>().getOpenCost(pieceIdOf(hero.getConfig())), false};
}

// The 0 at the highest level isn't only for display: afterExp relies on it to stop climbing and to
// leave no room in the bar.
std::int64_t HeroGrowth::needExp(int level) const {
  if (level >= _world.config().constant("Hero_Maxlevel").integer()) return 0;
  return _world.config().row<"LevelExp">(std::to_string(level))["NeedExp"].integer();
}

// The highest level caps the sum: with 5 extra levels, a player at level 98 and a highest level of
// 100, the limit is 100 and not 103.
int HeroGrowth::levelLimit(bool specialItems) const {
  const std::int64_t more = specialItems ? _world.config().constant("Hero_ExpSPItemLevel").integer() : 0;
  return static_cast<int>(
      std::min(_world.get<Player>().getLevel() + more, _world.config().constant("Hero_Maxlevel").integer()));
}

// The pool is added back in first, so experience kept earlier is spent as soon as the limit rises.
// Example: a hero at level 10 with 50 exp and an empty pool gains 300, the limit is 11, and levels
// 10 and 11 need 100 and 120. The 350 pay for level 11 and leave 250; the bar takes 119 and the
// pool 131.
HeroGrowth::ExpResult HeroGrowth::afterExp(const Hero& hero, std::int64_t exp, int levelLimit) const {
  ExpResult after{hero.getLevel(), hero.getExp() + hero.getExpPool() + exp, 0};
  while (after.level < levelLimit) {
    const std::int64_t needed = needExp(after.level);
    // A level without a requirement ends the climb; subtracting 0 would otherwise let the hero
    // pass it for free.
    if (needed == 0 || after.exp < needed) return after;
    after.exp -= needed;
    ++after.level;
  }
  // At the level limit experience fills the bar up to 1 below the next level; the rest goes to the pool.
  const std::int64_t room = std::max<std::int64_t>(needExp(after.level) - 1, 0);
  // At the highest level needExp is 0, so the room is 0 rather than -1 and everything left goes to
  // the pool.
  after.pool = std::max<std::int64_t>(after.exp - room, 0);
  after.exp -= after.pool;
  return after;
}

std::int64_t HeroGrowth::extraExp(std::int64_t exp) const {
  return ConsumeSystem(_world).getConsumeFactor(ConsumeEffectType::kHeroLevelCost).apply(exp);
}

std::int64_t HeroGrowth::expInBag() const {
  std::int64_t exp = 0;
  // The bonus is applied to the experience of one item and then multiplied by the count, so any
  // rounding in it happens per item.
  for (const Value& id : _world.config().constant("Hero_ExpItem").items())
    exp += _world.get<Bag>().count(id.view()) * extraExp(_world.config().row<"Item">(id.view())["Exp"].integer());
  return exp;
}

int HeroGrowth::nextQuality(int quality) const {
  return _world.config().row<"HeroQualityUp">(std::to_string(quality))["Next"].asInt();
}

// Call this only for a hero that qualityStep doesn't refuse: at the highest quality nextQuality is
// 0, and the first change would write that 0.
std::vector<std::pair<std::string, Value>> HeroGrowth::nextQualityChanges(const Hero& hero) const {
  const int quality = nextQuality(hero.getQuality());
  std::vector<std::pair<std::string, Value>> changes{{heroPath(hero.getId(), "quality"), quality}};
  // A soul is given only if the hero has the slot, the player doesn't have the soul yet and the
  // new quality reaches that of the slot. Comparing with >= also brings in a soul still absent
  // from a slot of a lower quality.
  for (const auto& own : hero.getHeroPrototype().getOwnSoulList())
    if (!own.soulId.empty() && hero.getSoulSlotById(own.slotId) && !_world.get<HeroSoulBag>().getSoulById(own.soulId) &&
        quality >= _world.config().row<"HeroSoulSlot">(own.slotId)["Quality"].integer())
      changes.emplace_back(soulPath(own.soulId), Value::map({{"level", 1}}));
  return changes;
}

// The effect is looked up for each cost by hero and item, so the items of one price can be changed
// by different factors.
Amounts HeroGrowth::qualityCosts(const Hero& hero, int quality) const {
  Amounts costs;
  const ConsumeSystem effects(_world);
  for (const Value& cost : _world.config().row<"HeroQualityUp">(std::to_string(quality))["Cost"].items()) {
    const std::string id = cost["id"].text();
    costs.push_back({id, effects.getHeroGrowUpConsume(ConsumeEffectType::kHeroQualityCost, hero.getId(), id)
                             .apply(cost["amount"].integer())});
  }
  return costs;
}

int HeroGrowth::levelForQuality(int quality) const {
  return _world.config().row<"HeroQualityUp">(std::to_string(quality))["HeroLevel"].asInt();
}

// The costs are filled in even when the step is refused, unlike in starStep, where a refusal comes
// without costs.
GrowthStep HeroGrowth::qualityStep(const Hero& hero) const {
  GrowthStep step{qualityCosts(hero, hero.getQuality())};
  if (nextQuality(hero.getQuality()) == 0)
    step.refusal = kLevelLimit;
  else if (hero.getLevel() < levelForQuality(hero.getQuality()))
    step.refusal = kConditionMissing;
  return step;
}

GrowthStep HeroGrowth::starStep(const Hero& hero) const {
  GrowthStep step;
  const HeroPrototype& prototype = hero.getHeroPrototype();
  const std::int64_t needed = hero.getNextStarCost();
  if (needed == 0 || hero.getStar() >= _world.config().constant("Hero_Maxstar").integer()) {
    step.refusal = kLevelLimit;
    return step;
  }
  const Bag& bag = _world.get<Bag>();
  const std::string own = pieceIdOf(hero.getConfig());
  const std::string ofAll = "IM_FAll" + std::to_string(prototype.getRarity());
  const bool locked = _world.get<PlayerSync>().part("develop.starUpLock").has(ofAll);
  // Pieces for all heroes of the rarity fill the gap only if they fill it completely. With 30
  // needed and 20 own, 10 are missing: 10 in the bag give a cost of 20 own and 10 general pieces.
  // With only 5, or when locked, the cost is 30 own pieces, which the bag doesn't cover.
  const std::int64_t missing = std::max<std::int64_t>(needed - bag.count(own), 0);
  const std::int64_t replaced = locked || missing > bag.count(ofAll) ? 0 : missing;
  step.costs = merged({{own, needed - replaced}, {ofAll, replaced}});
  const std::string gold(CurrencyIdKind::kGold);
  step.costs.push_back({gold, ConsumeSystem(_world)
                                  .getHeroGrowUpConsume(ConsumeEffectType::kHeroStarCost, hero.getId(), gold)
                                  .apply(prototype.getStarCostGoldByStar(hero.getStar()))});
  return step;
}

// The price list starts at index 0 for level 1; lower levels are also priced as level 1.
std::int64_t HeroGrowth::skillGold(std::string_view heroId, int level) const {
  const std::int64_t gold =
      _world.config().constant("Hero_SkillUpCost").at(static_cast<std::size_t>(std::max(level, 1) - 1)).integer();
  return ConsumeSystem(_world)
      .getHeroGrowUpConsume(ConsumeEffectType::kHeroSkillCost, heroId, CurrencyIdKind::kGold)
      .apply(gold);
}

// The checks go from the slot to the lock to the level, and the first that fails decides the
// refusal. The skill must also be one of those that can be strengthened. At hero level 10 a skill
// of level 8 may rise by 2, but 3 levels at once are refused.
GrowthStep HeroGrowth::skillStep(const Hero& hero, std::string_view slotId, int times) const {
  GrowthStep step;
  const Skill* skill = hero.getSkillList().getSkillBySlotId(slotId);
  const auto raised = hero.getSkillList().getStrengthenSkills();
  if (!skill || std::ranges::find(raised, skill) == raised.end())
    step.refusal = kBadRequest;
  else if (skill->getLock())
    step.refusal = kLocked;
  else if (skill->getLevel() + times > hero.getLevel() || times < 1)
    step.refusal = kLevelLimit;
  if (step.refusal) return step;
  std::int64_t gold = 0;
  // Gold depends on the level left behind, so it is summed step by step: 2 levels from 8 cost the
  // prices of 8 and 9. Skill points cost the same for each level.
  for (int level = skill->getLevel(); level < skill->getLevel() + times; ++level)
    gold += skillGold(hero.getId(), level);
  step.costs = {
      {std::string(CurrencyIdKind::kGold), gold},
      {std::string(CurrencyIdKind::kSkillPoint), times * _world.config().constant("Hero_SkillPoint_Cost").integer()}};
  return step;
}

GrowthStep HeroGrowth::skillUnlock(const Hero& hero, std::string_view slotId) const {
  const Skill* skill = hero.getSkillList().getSkillBySlotId(slotId);
  if (!skill) return {{}, kBadRequest};
  if (!skill->getLock()) return {{}, kAlreadyDone};
  return {{}, skill->getLockState() == SkillLockState::kCanUnLock ? 0 : kConditionMissing};
}

// Example: skills at 3, 5 and 5, times 2 and hero level 10 may reach 5, 7 and 7. The first rises
// twice, then the other two take turns. If the bag pays for just three levels, the result is 5, 6
// and 5.
HeroGrowth::QuickSkills HeroGrowth::quickSkills(const Hero& hero, int times) const {
  QuickSkills quick;
  const Bag& bag = _world.get<Bag>();
  for (const Skill* skill : hero.getSkillList().getStrengthenSkills())
    if (!skill->getLock()) quick.levels.emplace_back(skill->getSlotId(), skill->getLevel());
  const auto before = quick.levels;
  Amounts costs = {{std::string(CurrencyIdKind::kGold), 0}, {std::string(CurrencyIdKind::kSkillPoint), 0}};
  while (true) {
    // The size serves as the mark for no skill found, which ends the loop once all skills are at
    // their limits. Among equally low skills the earlier one wins.
    std::size_t next = before.size();
    for (std::size_t i = 0; i < before.size(); ++i)
      if (quick.levels[i].second < std::min(before[i].second + times, hero.getLevel()) &&
          (next == before.size() || quick.levels[i].second < quick.levels[next].second))
        next = i;
    if (next == before.size()) break;
    // The next level is tried on a copy, so costs still holds exactly the levels raised when the
    // bag can't cover one more.
    Amounts more = costs;
    more[0].amount += skillGold(hero.getId(), quick.levels[next].second);
    more[1].amount += _world.config().constant("Hero_SkillPoint_Cost").integer();
    if (!bag.covers(more)) break;
    costs = more;
    ++quick.levels[next].second;
  }
  std::vector<std::pair<std::string, int>> risen;
  for (std::size_t i = 0; i < before.size(); ++i)
    if (quick.levels[i].second > before[i].second) risen.push_back(quick.levels[i]);
  return {risen, merged(costs)};
}

// Prices grow with the page: an amount of 50 in the constant costs 150 on page 3.
GrowthStep HeroGrowth::innerPoint(const Hero& hero, int index) const {
  const InnerAttr& inner = hero.getInnerAttr();
  if (index < 1 || index > inner.getSubPointCount()) return {{}, kBadRequest};
  if (inner.isPointOpen(index)) return {{}, kAlreadyDone};
  GrowthStep step;
  for (const Value& cost : _world.config().constant("Hero_InnerAttrCost").items())
    step.costs.push_back({cost["id"].text(), cost["amount"].integer() * inner.getPage()});
  return step;
}

}  // namespace qel
