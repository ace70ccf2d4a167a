/*
 * Builds effects from skills or table rows and keeps them as one group in the manager's shared
 * state. Both refresh functions end in createEffect, which drops the old group before it adds the
 * new one. Each change of the groups raises the version, so that sums are worked out anew.
 */
#include "qel/gameplay/develop/model/effect/SkillEffect.h"

#include <algorithm>
#include <iterator>

#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

SkillEffect::SkillEffect(World& world, std::string_view source, std::string_view instance)
    : _world(world),
      _state(world.get<EffectManager>()._state),
      _key(std::string(source) + "/" + std::string(instance)) {}

void SkillEffect::refreshEffectBySkillIds(const std::vector<EffectLevel>& skills) {
  std::vector<EffectLevel> attributes, specials;
  for (const EffectLevel& skill : skills) {
    const SkillPrototype& prototype = _world.get<PrototypeFactory>().getSkillPrototype(skill.id);
    for (const std::string& id : prototype.getAttrEffectIds(skill.level)) attributes.push_back({id, skill.level});
    for (const std::string& id : prototype.getSpecialEffectIds()) specials.push_back({id, skill.level});
  }
  refreshEffect(attributes, specials);
}

void SkillEffect::refreshEffect(const std::vector<EffectLevel>& attributes, const std::vector<EffectLevel>& specials) {
  // Built in full before the old group is touched, so a row that throws leaves the earlier effects
  // in force.
  std::vector<AttrEffect> attributesNow;
  std::vector<SpecialEffect> specialsNow;
  for (const EffectLevel& effect : attributes)
    std::ranges::move(AttrEffectFormula::createAttEffect(_world.config(), effect), std::back_inserter(attributesNow));
  for (const EffectLevel& effect : specials)
    std::ranges::move(SpecialEffectFormula::createEffect(_world.config(), effect), std::back_inserter(specialsNow));
  createEffect(std::move(attributesNow), std::move(specialsNow));
}

void SkillEffect::createEffect(std::vector<AttrEffect> attributes, std::vector<SpecialEffect> specials) {
  removeEffect();
  // Nothing to give means no group at all. The version has already risen if removeEffect took one
  // away.
  if (attributes.empty() && specials.empty()) return;
  _inForce = _state->groups.emplace(_key, EffectManager::Group{std::move(attributes), std::move(specials)});
  ++_state->version;
}

void SkillEffect::removeEffect() {
  if (!_inForce) return;
  // Other sources may come and go without harm to this iterator, as a multimap keeps its entries
  // in place. Erasing by iterator also spares other groups with the same key.
  _state->groups.erase(*_inForce);
  _inForce.reset();
  ++_state->version;
}

}  // namespace qel
