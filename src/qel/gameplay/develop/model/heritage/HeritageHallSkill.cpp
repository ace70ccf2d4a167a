/*
 * Works out whether a hall's skill is locked, can be unlocked or is active, what its next level
 * asks for, and how much it counts for a hero. The flags in the skill's row link it to heroes:
 * helpsAnyOf checks a group for them, factorFor turns one hero's matches into a factor. The level
 * changes in sync, which renews or removes the effect in the same step; the other methods read
 * level and config when they are called.
 */
#include "qel/gameplay/develop/model/heritage/HeritageHallSkill.h"

#include <algorithm>

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallModel.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"

namespace qel {

// An owned hero answers for itself, so flags gained through its effects count, too. For other ids
// the row is looked up first, and an id without a row gives false before the prototype is asked
// for.
bool hasHeritageFlag(World& world, std::string_view heroId, std::string_view flag) {
  if (const Hero* own = world.get<HeroList>().getHeroById(heroId)) return own->hasHeritageFlag(flag);
  return world.config().find<HeroBaseRow>(heroId) &&
         world.get<PrototypeFactory>().getHeroPrototype(heroId).hasHeritageFlag(flag);
}

// The hall's id is read here, so the hall must have set it before it builds its skill. Hall "A"
// names the effect "A_Skill", which differs from the plain hall id.
HeritageHallSkill::HeritageHallSkill(World& world, const HeritageHallModel& hall, std::string skillId)
    : _world(world),
      _hall(hall),
      _skillId(std::move(skillId)),
      _effect(world, AttrSystemName::kHeritage, hall.getId() + "_Skill") {}

std::string HeritageHallSkill::getName() const {
  return _world.get<PrototypeFactory>().getSkillPrototype(_skillId).getName();
}

int HeritageHallSkill::getMaxLevel() const {
  return static_cast<int>(_world.config().constant("Heritage_SkillValue").size());
}

// The present level is the index, so entry 0 belongs to the step from level 0 to 1. The level must
// be below getMaxLevel(), because the list has one entry for each step.
double HeritageHallSkill::getNeedValue() const {
  return _world.config().constant("Heritage_SkillValue").at(static_cast<std::size_t>(_level)).number();
}

HeritageSkillState HeritageHallSkill::getStatus() const {
  // An active skill returns here, so the needed value is read below with level 0 only.
  if (_level > 0) return HeritageSkillState::kActive;
  return _hall.getStatus() == HeritageHallState::kUnLock && _hall.getTotalValue() >= getNeedValue()
             ? HeritageSkillState::kCanUnLock
             : HeritageSkillState::kLock;
}

Amounts HeritageHallSkill::getCost() const {
  Amounts costs;
  // Costs grow in a straight line with the level to be reached: an amount of 10 in the config is
  // 10 at level 0 and 30 at level 2.
  for (const Value& cost : _world.config().constant("Heritage_SkillCost").items())
    costs.push_back({cost["id"].text(), cost["amount"].integer() * (_level + 1)});
  return costs;
}

std::vector<std::string> HeritageHallSkill::getTag() const {
  return _world.config().row<SkillRow>(_skillId).heritageTag;
}

bool HeritageHallSkill::helpsAnyOf(const std::vector<std::string>& heroes) const {
  const std::vector<std::string> flags = getTag();
  return std::ranges::any_of(heroes, [&](const std::string& id) {
    return std::ranges::any_of(flags, [&](const std::string& flag) { return hasHeritageFlag(_world, id, flag); });
  });
}

double HeritageHallSkill::factorFor(const std::function<bool(const std::string& flag)>& hasFlag) const {
  std::vector<std::string> flags = getTag();
  // What remains are the skill's flags that the hero has. If the percent constant were 0.5, two
  // matches would give 1.5, a single secondary flag 0.5 and a single other flag 1.
  std::erase_if(flags, [&](const std::string& flag) { return !hasFlag(flag); });
  if (flags.empty()) return 0;
  const double part = _world.config().constant("HeritageSkill_Percent").number();
  if (flags.size() > 1) return 1 + part;
  const auto& second = _world.config().constant("HeritageSkill_SecondTag").items();
  const bool isSecond = std::ranges::any_of(second, [&](const Value& flag) { return flag.view() == flags.front(); });
  return isSecond ? part : 1;
}

std::string HeritageHallSkill::getIconAnim() const { return _world.config().row<SkillRow>(_skillId).anima; }

void HeritageHallSkill::sync(const Value& skill) {
  _level = stepsOf(skill["level"], _level);
  // At level 0 the effect has to go, or attributes from an earlier level would still count.
  if (_level == 0) return _effect.removeEffect();
  _effect.refreshEffectBySkillId(_skillId, _level);
}

}  // namespace qel
