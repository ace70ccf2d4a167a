/*
 * Finds a hero's skills by slot and prepares them for display, also for heroes the player does not
 * own. An owned skill comes from the hero list, a missing one from the hero's prototype and
 * tables; both then take their texts from the skill prototype. The lists for screens are built on
 * getSkillShowData, in the configured order of slots.
 */
#include "qel/gameplay/develop/SkillSystem.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"
#include "qel/gameplay/develop/model/skill/SkillSlots.h"

namespace qel {

// Gives null for a hero that is not owned as well as for a slot without a skill.
Skill* SkillSystem::getSkillBySlotId(std::string_view heroId, std::string_view slotId) const {
  Hero* hero = world().get<HeroList>().getHeroById(heroId);
  return hero ? hero->getSkillList().getSkillBySlotId(slotId) : nullptr;
}

std::string SkillSystem::initialSkill(std::string_view heroId, std::string_view slotId) const {
  const std::string kind = SkillSlots(world().config()).kindOf(slotId);
  const HeroPrototype& hero = world().get<PrototypeFactory>().getHeroPrototype(heroId);
  // The kind is itself the name of the column that holds the skill.
  if (kind == SkillSlotType::kUnique || kind == SkillSlotType::kNormal) return hero.getConfig().record()[kind].text();
  // Takes two steps: the hero's StarSkill cell names a row of HeroStarSkill, and that row's
  // StarSkill cell names the skill.
  if (kind == SkillSlotType::kStarSkill)
    return world().config().row<"HeroStarSkill">(hero.getConfig()["StarSkill"].text())["StarSkill"].text();
  return hero.getInitSkillIdBySlot(slotId);
}

SkillShowData SkillSystem::getSkillShowData(std::string_view heroId, std::string_view slotId) const {
  SkillShowData data;
  data.slotId = slotId;
  const Skill* own = getSkillBySlotId(heroId, slotId);
  data.skillId = own ? own->getSkillId() : initialSkill(heroId, slotId);
  if (own) {
    data.level = own->getLevel();
    data.lock = own->getLock();
  }
  // A skill without a row keeps id, slot, level and lock only; the prototype is not asked for.
  if (!world().config().find<SkillRow>(data.skillId)) return data;
  const SkillPrototype& skill = world().get<PrototypeFactory>().getSkillPrototype(data.skillId);
  data.skillType = skill.getType();
  data.skillTypeStr = getSkillTypeName(data.skillType);
  data.name = skill.getName();
  const std::string better = own ? own->getPotentialDesc() : std::string();
  data.frame = !better.empty();
  // Texts start at level 1, so a skill at level 0 is described as at level 1 while data.level
  // stays 0.
  const int toldLevel = std::max(data.level, 1);
  // A potential description replaces the usual one, and frame tells the view that it did.
  data.desc = data.frame ? better : skill.getDesc(toldLevel);
  data.attrEffects = skill.getAttrEffectIds(toldLevel);
  data.battleEffectsDesc = skill.getBattleEffectsDesc(toldLevel);
  return data;
}

std::vector<std::string> SkillSystem::getSkillShowList() const {
  std::vector<std::string> slots;
  for (const Value& slot : world().config().constant("Hero_SkillShowPosition").items()) slots.push_back(slot.text());
  return slots;
}

std::vector<SkillShowData> SkillSystem::getShowSkillDatas(std::string_view heroId) const {
  std::vector<SkillShowData> all;
  for (const std::string& slot : getSkillShowList()) all.push_back(getSkillShowData(heroId, slot));
  return all;
}

std::vector<std::string> SkillSystem::getAnimSkillIds(std::string_view heroId) const {
  constexpr std::size_t kShown = 4;
  std::vector<std::string> ids;
  // Stops adding after the first four slots of the show order.
  for (const std::string& slot : getSkillShowList())
    if (ids.size() < kShown) ids.push_back(getSkillShowData(heroId, slot).skillId);
  return ids;
}

Skill* SkillSystem::getVelarSkill(std::string_view heroId) const {
  return getSkillBySlotId(heroId, SkillSlots(world().config()).firstOfKind(SkillSlotType::kStarSkill));
}

std::string SkillSystem::getSkillTypeName(std::string_view skillType) const {
  const std::string key = world().config().constant("Hero_SkillTypeName")[skillType].text();
  return key.empty() ? std::string() : text(key);
}

}  // namespace qel
