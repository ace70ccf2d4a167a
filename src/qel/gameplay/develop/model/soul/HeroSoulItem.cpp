/*
 * Answers what an owned soul costs, returns and demands, and who wears it. The level is the only
 * state that changes: synchronize sets it from the player's data, and previewLevel swaps it for a
 * moment. Names, limits and prices are read from the tables, while wearers are looked up in the
 * heroes' slots on each call.
 */
#include "qel/gameplay/develop/model/soul/HeroSoulItem.h"

#include <algorithm>
#include <utility>

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/Paid.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/effect/EffectManager.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibConfig.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"

namespace qel {

// _config looks up its row by _id, not by the moved-from parameter, so _id must stay declared
// before _config.
HeroSoulItem::HeroSoulItem(World& world, std::string id)
    : _world(world), _id(std::move(id)), _config(world.config().row<"HeroSoulLib">(_id)) {}

const SkillPrototype& HeroSoulItem::getSkill() const {
  return _world.get<PrototypeFactory>().getSkillPrototype(_config["SoulSkill"].text());
}

// Goes from the soul's row to its skill's row and from there to the text. A skill without a name
// key yields the soul's id.
std::string HeroSoulItem::getName(World& world, std::string_view soulId) {
  const std::string skill = world.config().row<HeroSoulLibRow>(soulId).soulSkill;
  const std::string key = world.config().row<SkillRow>(skill).name;
  return key.empty() ? std::string(soulId) : world.strings().get(key);
}

std::string HeroSoulItem::getTypeName(World& world, std::string_view type) {
  return world.strings().get("HeroSoulType_" + std::string(type));
}

// A hero is added once for each slot with this soul. A locked slot reports "" and so doesn't
// count.
std::vector<std::string> HeroSoulItem::getUseHeros() const {
  std::vector<std::string> heroes;
  for (const auto& [id, hero] : _world.get<HeroList>().getHeros())
    for (const auto& slot : hero->getSoulSlotArray())
      if (slot->getSoulId() == _id) heroes.push_back(id);
  return heroes;
}

bool HeroSoulItem::canLearn() const { return HeroSoulLibConfig(_world).isSoulInBag(_id); }

std::vector<std::string> HeroSoulItem::getHeroCondition() const {
  std::vector<std::string> flags;
  for (const Value& flag : _config["LimitFlags"].items()) flags.push_back(flag.text());
  return flags;
}

bool HeroSoulItem::mayWear(const Hero& hero) const {
  const std::vector<std::string> flags = getHeroCondition();
  // The test for an empty list must come first: any_of is false for no flags, which would bar all
  // heroes from an unrestricted soul.
  return flags.empty() || std::ranges::any_of(flags, [&](const std::string& flag) {
           return hero.getHeroPrototype().getFlagMap().contains(flag);
         });
}

// The step up from level n costs n times each configured amount: at level 3, an amount of 20
// becomes 60.
Amounts HeroSoulItem::getCostByUpLevel() const {
  Amounts costs;
  if (_level >= getLevelMax()) return costs;
  for (const Value& cost : _world.config().constant("HeroSoul_LevelUpCost").items())
    costs.push_back({cost["id"].text(), cost["amount"].integer() * _level});
  return costs;
}

Amounts HeroSoulItem::getCostsBack(bool paid) const {
  Amounts back;
  if (const Value& known = _world.get<PlayerSync>().part("develop.souls")[_id]["paid"]; known.isMap()) {
    back = readPaid(known);
  } else {
    // Levels from before "paid" was noted return today's prices. Level n costs n times the amount, so the sum is 1 + 2
    // + ... up to the last one.
    const std::int64_t steps = static_cast<std::int64_t>(_level) * (_level - 1) / 2;
    // At level 4 there are 6 steps, so an amount of 20 gives 120. At level 1 there are none.
    for (const Value& cost : _world.config().constant("HeroSoul_LevelUpCost").items())
      back.push_back({cost["id"].text(), cost["amount"].integer() * steps});
  }
  // Multiplying before the integer division keeps the fraction from vanishing: 8 / 10 alone would
  // be 0. Each entry rounds down by itself before merging, so 7 gives 5.
  for (Amount& one : back) one.amount = one.amount * (paid ? 10 : 8) / 10;
  return merged(back);
}

// The flag is cleared on both sides of `look`: first so that attributes don't stay at the real
// level, then so that those of the preview don't outlast it.
void HeroSoulItem::previewLevel(int level, const std::function<void()>& look) {
  const int before = std::exchange(_level, level);
  _world.get<EffectManager>().clearAttrFlag();
  look();
  _level = before;
  _world.get<EffectManager>().clearAttrFlag();
}

void HeroSoulItem::synchronize(const Value& soul) { _level = stepsOf(soul["level"], _level); }

}  // namespace qel
