#include "qel/gameplay/develop/model/heritage/HeritageHallModel.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

int HeritageBonusModel::getLevel() const {
  auto& heroes = _world.get<HeroList>();
  int level = 0;
  for (const Value& condition : _config["Condition"].items()) {
    const Hero* hero = heroes.getHeroById(condition["Hero"].view());
    const bool reached = condition.has("Num")    ? _halls.getPlacedCount() >= condition["Num"].integer()
                         : condition.has("Star") ? hero && hero->getStar() >= condition["Star"].integer()
                                                 : hero && hero->getQuality() >= condition["Quality"].integer();
    if (!reached) break;
    ++level;
  }
  return level;
}

HeritageSlotModel::HeritageSlotModel(World& world, const HeritageHallList& halls, std::string id, std::string heroId)
    : _id(std::move(id)), _heroId(std::move(heroId)) {
  ConfigReader& config = world.config();
  for (const std::string& mask : config.getKeysOfTable("HeritageHeroLib"))
    if (config.getDataByNameIdAndKey("HeritageHeroLib", mask, "HeroId").view() == _heroId)
      _heroes.push_back(std::make_unique<HeritageHero>(world, mask));
  for (int number = 1;; ++number) {
    const Value& bonus =
        config.getRecordById("HeritageHeroBonus", "Heritage_" + _heroId + "_Bonus_0" + std::to_string(number));
    if (bonus.isNull()) break;
    _bonuses.emplace_back(world, halls, bonus);
  }
}

HeritageHero* HeritageSlotModel::getHeroById(std::string_view heritageId) const {
  for (const auto& hero : _heroes)
    if (hero->getId() == heritageId) return hero.get();
  return nullptr;
}

double HeritageSlotModel::getSubRate() const {
  double rate = 0;
  for (const HeritageBonusModel& bonus : _bonuses) rate += bonus.getRate();
  return rate;
}

void HeritageSlotModel::sync(const Value& slot) {
  if (slot.contains("heroId")) _current = slot["heroId"].text();
}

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

double HeritageHallSkill::getNeedValue() const {
  return _world.config().constant("Heritage_SkillValue").at(static_cast<std::size_t>(_level)).number();
}

HeritageSkillState HeritageHallSkill::getStatus() const {
  if (_level > 0) return HeritageSkillState::kActive;
  return _hall.getStatus() == HeritageHallState::kUnLock && _hall.getTotalValue() >= getNeedValue()
             ? HeritageSkillState::kCanUnLock
             : HeritageSkillState::kLock;
}

Amounts HeritageHallSkill::getCost() const {
  Amounts costs;
  for (const Value& cost : _world.config().constant("Heritage_SkillCost").items())
    costs.push_back({cost["id"].text(), cost["amount"].integer() * (_level + 1)});
  return costs;
}

std::vector<std::string> HeritageHallSkill::getTag() const {
  std::vector<std::string> flags;
  for (const Value& flag : _world.config().getDataByNameIdAndKey("Skill", _skillId, "HeritageTag").items())
    flags.push_back(flag.text());
  return flags;
}

bool HeritageHallSkill::hasFriendAmong(const std::vector<std::string>& heroes) const {
  const std::vector<std::string> flags = getTag();
  return std::any_of(heroes.begin(), heroes.end(), [&](const std::string& id) {
    const Hero* hero = _world.get<HeroList>().getHeroById(id);
    return hero && std::any_of(flags.begin(), flags.end(),
                               [hero](const std::string& flag) { return hero->hasHeritageFlag(flag); });
  });
}

std::string HeritageHallSkill::getIconAnim() const {
  return _world.config().getDataByNameIdAndKey("Skill", _skillId, "Anima").text();
}

void HeritageHallSkill::sync(const Value& skill) {
  _level = static_cast<int>(skill["level"].integer(_level));
  if (_level == 0) return _effect.removeEffect();
  _effect.refreshEffectBySkillId(_skillId, _level);
}

HeritageHallModel::HeritageHallModel(World& world, const HeritageHallList& halls, std::string id)
    : _world(world),
      _id(std::move(id)),
      _config(world.config().requireRecordById("HeritageHall", _id)),
      _effect(world, AttrSystemName::kHeritage, _id) {
  for (const Value& mask : _config["HeritageArray"].items())
    _slots.push_back(std::make_unique<HeritageSlotModel>(
        world, halls, _id + "_S" + std::to_string(_slots.size() + 1),
        world.config().getDataByNameIdAndKey("HeritageHeroLib", mask.text(), "HeroId").text()));
  _skill = std::make_unique<HeritageHallSkill>(world, *this, _config["SkillId"].text());
}

std::string HeritageHallModel::getHallName() const { return _world.strings().get(_config["HallName"].text()); }

std::vector<std::string> HeritageHallModel::getHeroList() const {
  std::vector<std::string> heroes;
  for (const Value& hero : _config["HeroList"].items()) heroes.push_back(hero.text());
  return heroes;
}

HeritageHallState HeritageHallModel::getStatus() const {
  if (_unlocked) return HeritageHallState::kUnLock;
  return getIsOpen() && _world.get<Player>().getLevel() >= getUnlockLevel() ? HeritageHallState::kCanUnLock
                                                                            : HeritageHallState::kLock;
}

HeritageSlotModel* HeritageHallModel::getSlotById(std::string_view slotId) const {
  for (const auto& slot : _slots)
    if (slot->getId() == slotId) return slot.get();
  return nullptr;
}

double HeritageHallModel::getTotalValue() const {
  double value = 0;
  for (const auto& slot : _slots)
    if (const HeritageHero* hero = slot->getCurHero()) value += hero->getHeritageValue();
  return value;
}

void HeritageHallModel::sync(const Value& hall) {
  if (hall.has("status")) _unlocked = hall["status"].integer() == static_cast<int>(HeritageHallState::kUnLock);
  for (const auto& slot : _slots) {
    slot->sync(hall["slots"][slot->getId()]);
    for (const auto& hero : slot->getHeroes())
      if (const Value& state = hall["heroes"][hero->getId()]; !state.isNull()) hero->sync(state);
  }
  _skill->sync(hall["skill"]);
  refreshEffects();
}

void HeritageHallModel::refreshEffects() {
  std::vector<AttrEffect> effects;
  for (const auto& slot : _slots) {
    const HeritageHero* hero = slot->getCurHero();
    const auto attributes = hero ? hero->getAttrConfig() : std::nullopt;
    if (!attributes) continue;
    for (const auto& attr : attributes->attrList)
      effects.push_back(AttrEffectFormula::createEffect(attr.attrType, attr.attrNum * (1 + slot->getSubRate())));
  }
  _effect.createEffect(std::move(effects));
}

void HeritageHallModel::imagineMask(std::string_view slotId, std::string_view heritageId,
                                    const std::function<void()>& look) {
  HeritageSlotModel* slot = getSlotById(slotId);
  if (!slot) return look();
  const std::string before = slot->getCurHeroId();
  slot->sync(Value::map({{"heroId", heritageId}}));
  refreshEffects();
  look();
  slot->sync(Value::map({{"heroId", before}}));
  refreshEffects();
}

void HeritageHallModel::imagineSkill(int level, const std::function<void()>& look) {
  const int before = _skill->getLevel();
  _skill->sync(Value::map({{"level", level}}));
  look();
  _skill->sync(Value::map({{"level", before}}));
}

}  // namespace qel
