#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/develop/model/skill/Skill.h"

namespace qel {

/// A hero's skills by slot: those of its row, and those that souls bring later.
class SkillList {
 public:
  SkillList(World& world, const Hero& owner);

  /// The skill in the slot, or null.
  Skill* getSkillBySlotId(std::string_view slotId) const;
  /// In the order of the slots' kinds: regular attack, unique, cards, passives, star skill, then souls as they came.
  const std::vector<std::unique_ptr<Skill>>& getSkills() const { return _skills; }
  /// The skills that the player can raise: the unique skill, the cards and the passive skills.
  std::vector<Skill*> getStrengthenSkills() const;
  /// How much the levels of all skills add to the hero's combat.
  double getSkillFactor() const;

  /// {slot: {skillId, level, lock}}. A slot that is new here needs its skillId.
  void synchronize(const Value& skills);

 private:
  void add(std::string slotId, std::string_view kind, const std::string& skillId);

  World& _world;
  const Hero& _owner;
  std::vector<std::unique_ptr<Skill>> _skills;
};

}  // namespace qel
