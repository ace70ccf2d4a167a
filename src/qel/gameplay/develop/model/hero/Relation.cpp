/*
 * Answers what a hero's relation gives by looking at the hero's equipment and skills at the time
 * of the call, so no level is stored that could become stale. Levels count from 1 and the "Effect"
 * list from 0, hence the subtraction wherever an effect is read.
 */
#include "qel/gameplay/develop/model/hero/Relation.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/effect/AttrEffect.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

Relation::Relation(World& world, const Hero& owner, std::string id)
    : _world(world), _owner(owner), _id(std::move(id)), _config(world.config().requireRow<"HeroRelation">(_id)) {}

// The first piece that names this relation decides, and its evolve number is the level. Without
// such a piece the level is 0, which means inactive.
int Relation::getLevel() const {
  for (const auto& equip : _owner.getEquips())
    if (equip->getRelationId() == _id) return equip->getEvolve();
  return 0;
}

std::string Relation::getEffectIdByLevel(int level) const {
  return level < 1 ? std::string() : _config["Effect"].at(static_cast<std::size_t>(level - 1)).text();
}

// Reads the effect of level 1 whatever the present level is, so the change is also reported for an
// inactive relation. Nothing is returned when no skill of the hero has the "before" id.
std::optional<Relation::ChangedSkill> Relation::getChangeSkillIds() const {
  const auto effect = _world.config().row<"SkillSpecialEffect">(getEffectIdByLevel(1));
  if (effect["EffectType"].view() != SpecialEffectType::kChangeSkill) return {};
  const std::string before = effect["Parameter"]["before"].text();
  for (const auto& skill : _owner.getSkillList().getSkills())
    if (skill->getBaseSkillId() == before)
      return ChangedSkill{skill->getSlotId(), before, effect["Parameter"]["after"].text()};
  return {};
}

std::string Relation::getName(World& world, int level, RowOf<"HeroRelation"> config) {
  const std::string name = world.strings().get(config["Name"].text());
  // "II" and "III", because "+2" counts the cuts of the piece of that name.
  return level > 1 ? name + " " + std::string(static_cast<std::size_t>(level), 'I') : name;
}

// Level 0 shows the effect of level 1.
std::string Relation::getShortEffectDesc(World& world, int level, const Value& config, const Value& style) {
  const std::string effect = config["Effect"].at(static_cast<std::size_t>(std::max(level, 1) - 1)).text();
  return SkillPrototype::getEffectDescByEffectId(world, effect, 1, style);
}

}  // namespace qel
