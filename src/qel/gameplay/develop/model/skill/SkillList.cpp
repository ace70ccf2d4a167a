/*
 * Builds a hero's skills from its row and then lets the synced data update them or add more. Every
 * skill enters through add(), which refuses empty ids and ids that no table knows, so a slot may
 * stay without a skill and a lookup by slot can give null. The list only grows, so pointers handed
 * out stay valid as long as it lives.
 */
#include "qel/gameplay/develop/model/skill/SkillList.h"

#include "common/Log.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"
#include "qel/gameplay/develop/model/skill/SkillSlots.h"

namespace qel {
namespace {

bool hasSkills(std::string_view kind) {
  return kind == SkillSlotType::kNormal || kind == SkillSlotType::kUnique || kind == SkillSlotType::kSkill ||
         kind == SkillSlotType::kPassive || kind == SkillSlotType::kSoul || kind == SkillSlotType::kStarSkill;
}

}  // namespace

SkillList::SkillList(World& world, const Hero& owner) : _world(world), _owner(owner) {
  const SkillSlots slots(world.config());
  const auto hero = owner.getConfig();
  add(slots.firstOfKind(SkillSlotType::kNormal), SkillSlotType::kNormal, hero["NormalSkill"].text());
  add(slots.firstOfKind(SkillSlotType::kUnique), SkillSlotType::kUnique, hero["UniqueSkill"].text());
  for (std::string_view kind : {SkillSlotType::kSkill, SkillSlotType::kPassive}) {
    const std::vector<std::string> ids = slots.ofKind(kind);
    // The kind is also the name of the row's column, and the n-th entry of that column goes into
    // the n-th slot of the kind.
    for (std::size_t i = 0; i < ids.size(); ++i) add(ids[i], kind, hero.record()[kind].at(i).text());
  }
  const auto star = world.config().row<"HeroStarSkill">(hero["StarSkill"].text());
  add(slots.firstOfKind(SkillSlotType::kStarSkill), SkillSlotType::kStarSkill, star["StarSkill"].text());
}

void SkillList::add(std::string slotId, std::string_view kind, const std::string& skillId) {
  if (slotId.empty() || skillId.empty()) return;
  if (!_world.config().find<SkillRow>(skillId)) {
    Log("develop").error("{} has a skill that no table knows: {}", _owner.getId(), skillId);
    return;
  }
  _skills.push_back(std::make_unique<Skill>(_world, _owner, std::move(slotId), std::string(kind), skillId));
}

Skill* SkillList::getSkillBySlotId(std::string_view slotId) const {
  for (const auto& skill : _skills)
    if (skill->getSlotId() == slotId) return skill.get();
  return nullptr;
}

std::vector<Skill*> SkillList::getStrengthenSkills() const {
  std::vector<Skill*> skills;
  for (const auto& skill : _skills)
    if (const std::string& kind = skill->getSlotType();
        kind == SkillSlotType::kUnique || kind == SkillSlotType::kSkill || kind == SkillSlotType::kPassive)
      skills.push_back(skill.get());
  return skills;
}

double SkillList::getSkillFactor() const {
  double factor = 0;
  // Locked skills have level 0 and add nothing. Levels 10 and 4 with weights 1.5 and 2 give 15 + 8
  // = 23.
  for (const auto& [slot, weight] : _world.config().constant("BV_SKValue").members())
    if (const Skill* skill = getSkillBySlotId(slot)) factor += skill->getLevel() * weight.number();
  return factor;
}

void SkillList::synchronize(const Value& skills) {
  const SkillSlots slots(_world.config());
  for (const auto& [slot, data] : skills.members()) {
    if (!data.isMap()) continue;
    // An unknown slot is created first and synced right after, in the same pass. For a known slot
    // the data's skillId is not read, so its base skill stays.
    if (!getSkillBySlotId(slot))
      if (const std::string kind = slots.kindOf(slot); hasSkills(kind))
        add(std::string(slot), kind, data["skillId"].text());
    // Looks again, because add() may have refused the skill.
    if (Skill* skill = getSkillBySlotId(slot)) skill->synchronize(data);
  }
}

}  // namespace qel
