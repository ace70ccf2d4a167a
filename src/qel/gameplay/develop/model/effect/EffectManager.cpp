#include "qel/gameplay/develop/model/effect/EffectManager.h"

#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

void EffectManager::put(const std::string& source, Group group) {
  if (!group.attributes.empty() || !group.specials.empty())
    _groups[source] = std::move(group);
  else if (_groups.erase(source) == 0)
    return;
  clearAttrFlag();
}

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
    for (const std::string& id : prototype.getAttrEffectIds(skill.level)) _attributes.push_back({id, skill.level});
    for (const std::string& id : prototype.getSpecialEffectIds()) _specials.push_back({id, skill.level});
  }
}

void SkillEffect::refreshEffect(std::vector<EffectLevel> attributes, std::vector<EffectLevel> specials) {
  _attributes = std::move(attributes);
  _specials = std::move(specials);
}

void SkillEffect::rCreateEffect(const Change& change) {
  EffectManager::Group group;
  for (const EffectLevel& effect : _attributes)
    for (AttrEffect& made : AttrEffectFormula::createAttEffect(_world.config(), effect))
      group.attributes.push_back(std::move(made));
  for (const EffectLevel& effect : _specials)
    for (SpecialEffect& made : SpecialEffectFormula::createEffect(_world.config(), effect))
      group.specials.push_back(std::move(made));
  if (change) change(group.attributes);
  _manager.put(_key, std::move(group));
}

void SkillEffect::createEffect(std::vector<AttrEffect> attributes) { _manager.put(_key, {std::move(attributes), {}}); }

void SkillEffect::removeEffect() { _manager.put(_key, {}); }

}  // namespace qel
