/*
 * Works out what taking growth back costs, returns and changes, without touching the given hero.
 * rewards() prefers the payment noted by the server and otherwise adds up today's prices with the
 * helpers below. step() builds on it to find a refusal. resetChanges() describes the reset as
 * data, and consequences() plays that data through in a Trial to compare the hero before and
 * after.
 */
#include "qel/gameplay/develop/model/hero/Reborn.h"

#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/Paid.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/Trial.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"
#include "qel/gameplay/develop/model/equip/EquipStepRow.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"

namespace qel {
namespace {

using namespace protocol::develop;

void append(Amounts& to, const Amounts& more) { to.insert(to.end(), more.begin(), more.end()); }

/// The exp items that give this experience, the largest first. What is too little for the smallest item stays in `exp`.
Amounts expItemsFor(World& world, const HeroGrowth& growth, std::int64_t& exp) {
  // Walks the constant's list from its end, so it relies on the items standing there from smallest
  // to largest. With items worth 100 and 1000, 2350 exp gives 2 large and 3 small ones, and 50
  // stays in `exp`.
  Amounts items;
  std::vector<std::string> ids;
  for (const Value& id : world.config().constant("Hero_ExpItem").items()) ids.push_back(id.text());
  for (auto id = ids.rbegin(); id != ids.rend(); ++id) {
    const std::int64_t each = growth.extraExp(world.config().row<"Item">(*id)["Exp"].integer());
    // The division and the remainder below need a divisor above 0.
    if (each <= 0) continue;
    if (exp >= each) items.push_back({*id, exp / each});
    exp %= each;
  }
  return items;
}

// Turns level, exp and pool into one total, so that two states of a hero can be subtracted. At
// level 3 with 20 exp and 5 in the pool it is needExp(1) + needExp(2) + 25.
std::int64_t gatheredExp(const HeroGrowth& growth, const HeroGrowth::ExpResult& hero) {
  std::int64_t exp = hero.exp + hero.pool;
  for (int level = 1; level < hero.level; ++level) exp += growth.needExp(level);
  return exp;
}
std::int64_t gatheredExp(const HeroGrowth& growth, const Hero& hero) {
  return gatheredExp(growth, HeroGrowth::ExpResult{hero.getLevel(), hero.getExp(), hero.getExpPool()});
}

// --- what growth would cost today

Amounts levelCostsOf(World& world, const Hero& hero) {
  const HeroGrowth growth(world);
  std::int64_t exp = gatheredExp(growth, hero);
  // `exp` comes back as the remainder that no item covers; it is dropped here.
  return expItemsFor(world, growth, exp);
}

Amounts qualityCostsOf(World& world, const Hero& hero) {
  const HeroGrowth growth(world);
  Amounts costs;
  // Adds the price of each step from the base quality up to the present one. A next quality of 0
  // ends the walk, even if the present one was not met.
  for (int quality = hero.getConfig()["BaseQuality"].asInt(10); quality && quality != hero.getQuality();
       quality = growth.nextQuality(quality))
    append(costs, growth.qualityCosts(hero, quality));
  return costs;
}

Amounts skillCostsOf(World& world, const Hero& hero) {
  const HeroGrowth growth(world);
  const auto skills = hero.getSkillList().getStrengthenSkills();
  const std::int64_t points = world.config().constant("Hero_SkillPoint_Cost").integer();
  Amounts costs;
  // Each round pays the step up from `level` for every skill that has gone beyond it. Skills at
  // levels 3 and 2 give two steps from level 1 and one from level 2; at level 3 none is above, and
  // the loop ends.
  for (int level = 1;; ++level) {
    const auto above = std::ranges::count_if(skills, [level](const Skill* skill) { return skill->getLevel() > level; });
    if (above == 0) return costs;
    append(costs, {{std::string(CurrencyIdKind::kGold), above * growth.skillGold(hero.getId(), level)},
                   {std::string(CurrencyIdKind::kSkillPoint), above * points}});
  }
}

/// The price of the levels and qualities that all pieces of equipment have.
Amounts equipCostsOf(World& world, const Hero& hero) {
  Amounts costs;
  for (const auto& equip : hero.getEquips()) {
    costs.push_back({equip->getLevelUpCostId(), EquipGrowth(world).levelCosts(*equip, 1, equip->getLevel())});
    for (std::string qualityId = equip->getConfig()["EquiplQualityId"].text();
         !qualityId.empty() && qualityId != equip->getQualityId();) {
      // A row holds the price of leaving its quality, so the row of the present quality is not
      // added.
      const auto& row = world.config().row<EquipStepRow>(qualityId);
      append(costs, row.itemList);
      qualityId = row.nextQuality;
    }
  }
  return costs;
}

// A null piece costs nothing, because the loop's condition tests the pointer before it reads the
// star.
Amounts starCostsOf(const HeroEquip* equip) {
  Amounts costs;
  for (int star = 1; equip && star <= equip->getStar(); ++star) append(costs, equip->getUpStarCost(star));
  return costs;
}

// --- what else is lost when growth is taken back

/// Whether refined numbers that count now will not count then.
bool losesRefinedNumbers(const Hero& now, const Hero& then) {
  // Counts the refine slots under a reborn lock. Only a rise in that number is a loss; slots that
  // were locked already do not matter.
  const auto count = [](const Hero& hero) {
    int locked = 0;
    for (const auto& equip : hero.getEquips())
      for (const auto& slot : equip->getRefineSlotList())
        locked += slot->getRebornLock() == EquipRefineSlotState::kLock;
    return locked;
  };
  return count(then) > count(now);
}

// Looks only at slots that have a fixed soul and hold a soul now, and asks whether the same slot
// is empty afterwards.
bool losesOwnSoul(const Hero& now, const Hero& then) {
  const auto& slots = now.getSoulSlotArray();
  return std::ranges::any_of(slots, [&then](const auto& slot) {
    return !slot->getFixedSoulId().empty() && !slot->getSoulId().empty() &&
           then.getSoulSlotById(slot->getId())->getSoulId().empty();
  });
}

/// The share by which the hero's growth raises what the hero's masks give.
double maskRate(World& world, const Hero& hero) {
  // The slots belong to the halls of a world and not to the hero, so the result depends on the
  // world passed in. consequences() uses this to compare the real world with the trial's.
  double rate = 0;
  for (const auto& hall : world.get<HeritageHallList>().getHalls())
    for (const auto& slot : hall->getSlotList())
      if (slot->getHeroId() == hero.getId() && slot->getCurHero()) rate += slot->getSubRate();
  return rate;
}

}  // namespace

// The result stops at 0 if more times were used than the row now allows.
int Reborn::getTimes(std::string_view type) const {
  const std::int64_t all = _world.config().row<"HeroReborn">(type)["Times"].integer();
  const std::int64_t used = _world.get<PlayerSync>().part("develop.reborn")[type]["times"].integer();
  return static_cast<int>(std::max<std::int64_t>(all - used, 0));
}

GrowthStep Reborn::step(const Hero& hero, std::string_view type, int equipType) const {
  const auto row = _world.config().row<"HeroReborn">(type);
  if (row.isNull()) return {{}, kBadRequest};
  GrowthStep step;
  // The price is filled in before the checks, so a refused step still carries it. Missing times
  // are reported ahead of missing growth.
  if (const Value& price = row["entryShow"]; price.has("id")) step.costs = {readFields<Amount>(price)};
  if (getTimes(type) == 0)
    step.refusal = kNoTimesLeft;
  else if (!getCheckRebornLimit(hero, type, equipType).empty())
    step.refusal = kConditionMissing;
  return step;
}

std::string Reborn::getCheckRebornLimit(const Hero& hero, std::string_view type, int equipType) const {
  return rewards(hero, type, equipType).empty() ? _world.strings().get("HeroReborn_Nothing") : std::string();
}

Amounts Reborn::rewards(const Hero& hero, std::string_view type, int equipType) const {
  const Value& paid = _world.get<PlayerSync>().part("develop.heroes")[hero.getId()]["paid"];
  // A noted map decides alone, and today's prices are not mixed in. A type without a branch below,
  // such as kHeroSoul, returns something only if it was noted.
  if (const Value& known = paid[paidName(type, equipType)]; known.isMap()) return readPaid(known);
  // Growth from before "paid" was noted returns today's prices.
  if (type == HeroRebornType::kHeroExp) return merged(levelCostsOf(_world, hero));
  if (type == HeroRebornType::kHeroQuality) return merged(qualityCostsOf(_world, hero));
  if (type == HeroRebornType::kHeroSkill) return merged(skillCostsOf(_world, hero));
  if (type == HeroRebornType::kEquipQuality) return merged(equipCostsOf(_world, hero));
  if (type == HeroRebornType::kEquipStar) return merged(starCostsOf(hero.getEquipByPos(equipType)));
  return {};
}

// Counts whole items in the gain plus the earlier remainder. If the smallest item is worth 100 and
// the hero goes from 250 to 320 exp in total, 50 were left over, 50 + 70 makes 120, and one item
// is returned.
Amounts Reborn::expItemsWorth(const Hero& hero, const HeroGrowth::ExpResult& after) const {
  const HeroGrowth growth(_world);
  const std::int64_t before = gatheredExp(growth, hero);
  std::int64_t rest = before;
  // What was left over so far counts, too, so that many small gains add up to an item.
  expItemsFor(_world, growth, rest);
  std::int64_t exp = gatheredExp(growth, after) - before + rest;
  return expItemsFor(_world, growth, exp);
}

Value Reborn::resetChanges(const Hero& hero, std::string_view type, int equipType) const {
  if (type == HeroRebornType::kHeroExp) return Value::map({{"level", 1}, {"exp", 0}, {"expPool", 0}});
  Value parts = Value::map();
  if (type == HeroRebornType::kHeroQuality) {
    // The same default of 10 as in qualityCostsOf(), so that the price and the reset start from
    // the same quality.
    const Value quality = hero.getConfig()["BaseQuality"].integer(10);
    // Souls in slots that close are taken off, or they would count for nobody and no other hero could wear them.
    for (const auto& slot : hero.getSoulSlotArray())
      if (slot->getConfig()["Quality"].integer() > quality.integer() && slot->getFixedSoulId().empty() &&
          !slot->getSoulId().empty())
        parts.set(slot->getId(), Value::map({{"soulId", ""}}));
    return Value::map({{"quality", quality}, {"souls", parts}});
  }
  if (type == HeroRebornType::kHeroSkill) {
    for (const Skill* skill : hero.getSkillList().getStrengthenSkills())
      if (skill->getLevel() > 1) parts.set(skill->getSlotId(), Value::map({{"level", 1}}));
    return Value::map({{"skills", parts}});
  }
  // Stars concern the one piece that `equipType` names. The else branch resets level and quality
  // of all pieces together, as equipCostsOf() adds up both, and leaves their stars alone.
  if (type == HeroRebornType::kEquipStar) {
    if (const HeroEquip* equip = hero.getEquipByPos(equipType)) parts.set(equip->getId(), Value::map({{"star", 0}}));
  } else {
    for (const auto& equip : hero.getEquips())
      parts.set(equip->getId(), Value::map({{"level", 1},
                                            {"quality", equip->getConfig()["InitialQuality"]},
                                            {"qualityId", equip->getConfig()["EquiplQualityId"]}}));
  }
  return Value::map({{"equips", parts}});
}

Reborn::Consequences Reborn::consequences(const Hero& hero, std::string_view type, int equipType) const {
  const Value change = resetChanges(hero, type, equipType);
  // The change is made in a Trial, because it may make other heroes weaker, too.
  Trial trial(_world);
  trial.set(heroPath(hero.getId()), change);
  Consequences result;
  std::vector<const char*> losses;
  // `then` is the hero with the change applied, while `hero` is still the caller's unchanged one.
  // The losses are gathered as text keys and put into words afterwards.
  trial.world().get<HeroList>().getHeroById(hero.getId())->previewChange(change, [&](const Hero& then) {
    result.combat = HeroNumbers::of(then).combat;
    if (change["souls"].size() > 0) losses.push_back("HeroReborn_ShadowsOff");
    if (losesOwnSoul(hero, then)) losses.push_back("HeroReborn_OwnShadow");
    if (losesRefinedNumbers(hero, then)) losses.push_back("HeroReborn_Refined");
    if (maskRate(trial.world(), hero) < maskRate(_world, hero)) losses.push_back("HeroReborn_Mask");
  });
  for (const char* one : losses) result.otherLosses += _world.strings().get(one) + " ";
  // Added even when nothing else is lost.
  result.otherLosses += _world.strings().get("HeroReborn_Stays");
  return result;
}

}  // namespace qel
