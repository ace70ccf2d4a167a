/*
 * Turns skills or table rows into a group of effects and registers it under the source's key. This
 * takes two steps: the refresh functions only note ids and levels, and rCreateEffect builds the
 * effects from these notes and puts them in force through createEffect. A refresh without a
 * following rCreateEffect therefore leaves the old effects in place.
 */
#include "qel/gameplay/develop/model/effect/EffectManager.h"

#include <algorithm>
#include <iterator>

#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

SkillEffect::SkillEffect(World& world, std::string_view source, std::string_view instance)
    : _world(world), _manager(world.get<EffectManager>()), _key(std::string(source) + "/" + std::string(instance)) {}

void SkillEffect::refreshEffectBySkillId(std::string_view skillId, int level) {
  refreshEffectBySkillIds({{std::string(skillId), level}});
}

void SkillEffect::refreshEffectBySkillIds(const std::vector<EffectLevel>& skills) {
  _attributes.clear();
  _specials.clear();
  for (const EffectLevel& skill : skills) {
    const SkillPrototype& prototype = _world.get<PrototypeFactory>().getSkillPrototype(skill.id);
    // The skill's level decides which attribute effects there are, while the ids of special
    // effects don't depend on it. Both carry the level along for their formulas.
    for (const std::string& id : prototype.getAttrEffectIds(skill.level)) _attributes.push_back({id, skill.level});
    for (const std::string& id : prototype.getSpecialEffectIds()) _specials.push_back({id, skill.level});
  }
}

void SkillEffect::refreshEffect(std::vector<EffectLevel> attributes, std::vector<EffectLevel> specials) {
  _attributes = std::move(attributes);
  _specials = std::move(specials);
}

void SkillEffect::rCreateEffect(const Change& change) {
  std::vector<AttrEffect> attributes;
  std::vector<SpecialEffect> specials;
  for (const EffectLevel& effect : _attributes)
    std::ranges::move(AttrEffectFormula::createAttEffect(_world.config(), effect), std::back_inserter(attributes));
  for (const EffectLevel& effect : _specials)
    std::ranges::move(SpecialEffectFormula::createEffect(_world.config(), effect), std::back_inserter(specials));
  // The caller may alter the finished attributes here, before they come into force. Special
  // effects are not offered to it.
  if (change) change(attributes);
  createEffect(std::move(attributes), std::move(specials));
}

void SkillEffect::createEffect(std::vector<AttrEffect> attributes, std::vector<SpecialEffect> specials) {
  removeEffect();
  if (attributes.empty() && specials.empty()) return;
  _inForce = _manager._groups.emplace(_key, EffectManager::Group{std::move(attributes), std::move(specials)});
  _manager.clearAttrFlag();
}

void SkillEffect::removeEffect() {
  if (!_inForce) return;
  _manager._groups.erase(*_inForce);
  _inForce.reset();
  _manager.clearAttrFlag();
}

}  // namespace qel
