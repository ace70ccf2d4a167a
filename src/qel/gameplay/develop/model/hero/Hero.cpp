/*
 * Holds an owned hero's state and spreads server data over its parts. createParts builds
 * everything at its starting values, synchronize lays data over that, and reset does both in turn.
 * Attributes and combat aren't stored here: the getters ask HeroAttributes, whose results are kept
 * by hero id, so changes end with clearAttrFlag. previewChange uses the same path on a temporary
 * hero with the same id.
 */
#include "qel/gameplay/develop/model/hero/Hero.h"

#include <algorithm>

#include "common/Fields.h"
#include "common/Steps.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/effect/EffectManager.h"
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/HeroAttributes.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/hero/InnerAttr.h"
#include "qel/gameplay/develop/model/hero/Relation.h"
#include "qel/gameplay/develop/model/potential/HeroPotential.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"

namespace qel {
namespace {

constexpr int kEquips = 4;
constexpr int kPotentials = 8;

// Returns a pointer that the list still owns, or null for an unknown id; synchronize relies on the
// null to skip such entries.
template <class Part>
Part* findById(const std::vector<std::unique_ptr<Part>>& parts, std::string_view id) {
  for (const auto& part : parts)
    if (part->getId() == id) return part.get();
  return nullptr;
}

}  // namespace

// The prototype is fetched with _id, since the parameter has been moved from; _id is declared
// before _prototype for that.
Hero::Hero(World& world, std::string id)
    : _world(world), _id(std::move(id)), _prototype(world.get<PrototypeFactory>().getHeroPrototype(_id)) {
  createParts();
}

// Defined here because the header only declares the part classes, and unique_ptr needs their full
// types to delete them.
Hero::~Hero() = default;

int Hero::getRareity() const {
  int rarity = _data.rarity;
  // Effects can raise the rarity but not lower it, and the highest one wins: with 3 from the data
  // and effects of 2 and 5 the result is 5.
  for (const auto& [source, group] : _world.get<EffectManager>().groups())
    for (const SpecialEffect& effect : group.specials)
      if (effect.effectType == SpecialEffectType::kRarity && effect.parameter["heroId"].view() == _id)
        rarity = std::max(rarity, effect.parameter["value"].asInt());
  return rarity;
}

// Runs again on reset, so each list is emptied before it is filled. The parts get a reference to
// this hero, which therefore must stay at its address while they live.
void Hero::createParts() {
  _data = {};
  // Base values from the row stand until synchronize brings others; without an entry a hero starts
  // with star 1 and quality 10.
  _data.star = getConfig()["BaseStar"].asInt(1);
  _data.quality = getConfig()["BaseQuality"].asInt(10);
  _data.rarity = _prototype.getRarity();
  _equips.clear();
  for (int position = 1; position <= kEquips; ++position)
    _equips.push_back(std::make_unique<HeroEquip>(_world, *this, _id + "_E" + std::to_string(position), position));
  _soulSlots.clear();
  for (const Value& slot : getConfig()["Soul"].items())
    _soulSlots.push_back(std::make_unique<HeroSoulSlot>(_world, *this, slot.text()));
  _relations.clear();
  for (const Value& relation : getConfig()["RelationList"].items())
    _relations.push_back(std::make_unique<Relation>(_world, *this, relation.text()));
  _innerAttr = std::make_unique<InnerAttr>(_world, getConfig()["InnerAttr"]);
  _potentials.clear();
  for (int index = 1; index <= kPotentials; ++index)
    _potentials.push_back(std::make_unique<HeroPotential>(_world, *this, index));
  _skills = std::make_unique<SkillList>(_world, *this);
}

RowOf<"HeroBase"> Hero::getConfig() const { return _prototype.getConfig(); }
const std::string& Hero::getModelId() const { return _prototype.getModelId(); }
std::string Hero::getType() const { return getConfig()["Type"].text(); }
std::string Hero::getSectType() const { return getConfig()["SectType"].text(); }
std::int64_t Hero::getNextStarCost() const { return _prototype.getStarCostFragByStar(getStar()); }
// The prototype's own flags are tried first, so a match there spares collecting the hero's
// effects.
bool Hero::hasHeritageFlag(std::string_view flag) const {
  return _prototype.hasHeritageFlag(flag) || _world.get<HeroAttributes>().addedFlags(*this).contains(flag);
}

// Positions count from 1, the vector from 0; position 0 or 5 gives null.
HeroEquip* Hero::getEquipByPos(int position) const {
  return position >= 1 && position <= static_cast<int>(_equips.size()) ? _equips[position - 1].get() : nullptr;
}
HeroEquip* Hero::getEquipById(std::string_view equipId) const { return findById(_equips, equipId); }
HeroSoulSlot* Hero::getSoulSlotById(std::string_view slotId) const { return findById(_soulSlots, slotId); }
Relation* Hero::getRelationById(std::string_view relationId) const { return findById(_relations, relationId); }

// Effects apply in their order, each to the result of the one before. If one turns A into B and
// its "others" maps B to C, asking for A gives C. HeroAttributes may call for this while it is
// still collecting, and then only the effects found so far count.
std::string Hero::skillInPlaceOf(std::string skillId) const {
  for (const SpecialEffect& effect : _world.get<HeroAttributes>().specials(*this)) {
    if (effect.effectType != SpecialEffectType::kChangeSkill) continue;
    if (effect.parameter["before"].view() == skillId) skillId = effect.parameter["after"].text();
    if (const std::string other = effect.parameter["others"][skillId].text(); !other.empty()) skillId = other;
  }
  return skillId;
}

// The reference points into the cache of HeroAttributes and is good only until the cache is
// cleared, so don't keep it across a change of data.
const AttrNumbers& Hero::getAttributes(std::string_view environment) const {
  return _world.get<HeroAttributes>().numbers(*this, environment);
}
double Hero::getAttr(std::string_view attrType, std::string_view environment) const {
  return getAttributes(environment)[attrType];
}
double Hero::getCombat(std::string_view environment) const {
  return _world.get<HeroAttributes>().combat(*this, environment);
}

int Hero::getBattlePos() const {
  return _previewPos ? *_previewPos : _world.get<TeamBook>().activeTeam(TeamType::kMain).getPosition(_id);
}

void Hero::setPreviewBattlePos(int position, const std::function<void()>& look) {
  // The former value is put back afterwards, so a preview inside another returns to the outer
  // position and not to the real one.
  const auto before = std::exchange(_previewPos, position);
  if (look) look();
  _previewPos = before;
}

void Hero::previewChange(const Value& change, const std::function<void(const Hero&)>& look) const {
  // The copy starts from the player's stored data and then takes the change on top. It dies when
  // this method returns, so `look` must not keep a reference to it or its parts.
  Hero changed(_world, _id);
  changed.synchronize(_world.get<PlayerSync>().part("develop.heroes")[_id]);
  // HeroAttributes keeps results by hero id. So synchronize drops this hero's results, and clearAttrFlag those of the
  // copy.
  changed.synchronize(change);
  for (const auto& equip : changed.getEquips())
    for (const auto& slot : equip->getRefineSlotList()) slot->refreshRebornLock();
  look(changed);
  // While `look` ran, results of the copy may have been stored under this hero's id; they must go,
  // or the real hero would show the previewed numbers.
  _world.get<EffectManager>().clearAttrFlag();
}

void Hero::synchronize(const Value& hero) {
  fields::Reader reader{hero};
  _data.fields(reader);
  limitSteps({&_data.level, &_data.star});
  _skills->synchronize(hero["skills"]);
  // Entries with unknown ids are passed over; pieces and slots come from createParts alone, and
  // data never adds one.
  for (const auto& [id, equip] : hero["equips"].members())
    if (HeroEquip* known = getEquipById(id)) known->synchronize(equip);
  for (const auto& [id, slot] : hero["souls"].members())
    if (HeroSoulSlot* known = getSoulSlotById(id)) known->synchronize(slot);
  _innerAttr->synchronize(hero["innerAttr"]);
  // Goes through the potentials and not the data, so each one is called, even when the data has no
  // entry for its index.
  for (const auto& potential : _potentials)
    potential->synchronize(hero["potentials"][std::to_string(potential->getIndex())]);
  // Comes last, so that no result worked out from half-updated parts stays in the cache.
  _world.get<EffectManager>().clearAttrFlag();
}

// Fields that the data lacks fall back to base values here, whereas synchronize alone would keep
// the old ones.
void Hero::reset(const Value& hero) {
  createParts();
  synchronize(hero);
}

}  // namespace qel
