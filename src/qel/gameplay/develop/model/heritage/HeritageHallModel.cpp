/*
 * Runs one hall: its slots with their masks, its skill, and the attribute effects that the hanging
 * masks give. Data comes in through sync, which hands each part its share and then rebuilds the
 * effects. The previews use the same sync calls with made-up data and then restore the old values
 * the same way.
 */
#include "qel/gameplay/develop/model/heritage/HeritageHallModel.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

HeritageHallModel::HeritageHallModel(World& world, const HeritageHallList& halls, std::string id)
    : _world(world),
      _id(std::move(id)),
      _config(world.config().requireRow<"HeritageHall">(_id)),
      _effect(world, AttrSystemName::kHeritage, _id) {
  // Slots are numbered from 1 in the order of HeritageArray, so hall "H1" has "H1_S1", "H1_S2" and
  // so on. sync finds each slot's data by this id, so reordering the array would give the data to
  // other slots.
  for (const Value& mask : _config["HeritageArray"].items())
    _slots.push_back(
        std::make_unique<HeritageSlotModel>(world, halls, _id + "_S" + std::to_string(_slots.size() + 1),
                                            world.config().row<"HeritageHeroLib">(mask.text())["HeroId"].text()));
  _skill = std::make_unique<HeritageHallSkill>(world, *this, _config["SkillId"].text());
}

std::string HeritageHallModel::getHallName() const { return _world.strings().get(_config["HallName"].text()); }

std::vector<std::string> HeritageHallModel::getHeroList() const {
  std::vector<std::string> heroes;
  for (const Value& hero : _config["HeroList"].items()) heroes.push_back(hero.text());
  return heroes;
}

// Once unlocked, a hall stays so whatever the player's level is. Otherwise it has to be open and
// the level high enough.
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
  // Data without a status leaves the hall as it was, so a partial update can't lock it.
  if (hall.has("status")) _unlocked = hall["status"].integer() == static_cast<int>(HeritageHallState::kUnLock);
  for (const auto& slot : _slots) {
    slot->sync(hall["slots"][slot->getId()]);
    for (const auto& hero : slot->getHeroes())
      if (const Value& state = hall["heroes"][hero->getId()]; !state.isNull()) hero->sync(state);
  }
  _skill->sync(hall["skill"]);
  refreshEffects();
}

// Builds the whole list anew from the masks that hang now. An attribute of 200 in a slot with a
// rate of 0.15 gives 230. Slots without a mask, or whose mask has no attributes, add nothing, and
// an empty list is handed over too.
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

// An unknown slot still runs `look`, only without a change. The old id is copied before sync
// replaces it, and an empty one stands for an empty slot. The effects are rebuilt on both sides of
// `look`, which has to be callable.
void HeritageHallModel::previewMask(std::string_view slotId, std::string_view heritageId,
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

// No refreshEffects here, because the hall's effects are built from its slots and don't read the
// skill's level.
void HeritageHallModel::previewSkill(int level, const std::function<void()>& look) {
  const int before = _skill->getLevel();
  _skill->sync(Value::map({{"level", level}}));
  look();
  _skill->sync(Value::map({{"level", before}}));
}

}  // namespace qel
