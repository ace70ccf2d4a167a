/*
 * Derives a potential's state and price from the synchronized flags, its config row and the
 * potential before it.
 */
#include "qel/gameplay/develop/model/potential/HeroPotential.h"

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/hero/Hero.h"

namespace qel {

HeroPotential::HeroPotential(World& world, const Hero& owner, int index)
    : _owner(owner),
      _index(index),
      _id(owner.getId() + "_PT" + std::to_string(index)),
      _config(world.config().row<"HeroPotential">(_id)) {}

// The flags are tested from the last stage to the first, since a broken potential may still have
// its open flag set. An unopened one needs both the break of its predecessor and the hero's level.
PotentialState HeroPotential::getState() const {
  if (_data.broken) return PotentialState::kSucc;
  if (_data.open) return _data.lv < getMaxlv() ? PotentialState::kUp : PotentialState::kBreak;
  // The list counts from 0, so the predecessor of index 3 is entry 1. Index 1 has none.
  const bool next = _index == 1 || _owner.getPotentialList()[_index - 2]->isBroken();
  return next && _owner.getLevel() >= _config["HeroLevel"].integer() ? PotentialState::kCanUnLock
                                                                     : PotentialState::kLock;
}

PotentialSkillStatus HeroPotential::getSkillStatus() const {
  if (!_data.broken) return PotentialSkillStatus::kSkillNone;
  return _data.cancelled ? PotentialSkillStatus::KSkillCancel : PotentialSkillStatus::kSkillActive;
}

Amounts HeroPotential::getCost() const {
  Amounts costs;
  // Every state but kBreak gets the price of a level, even kLock and kSucc.
  for (const Value& cost : (getState() == PotentialState::kBreak ? _config["BreakCost"] : _config["LevelCost"]).items())
    costs.push_back(readFields<Amount>(cost));
  return costs;
}

void HeroPotential::synchronize(const Value& potential) {
  fields::Reader reader{potential};
  _data.fields(reader);
}

}  // namespace qel
