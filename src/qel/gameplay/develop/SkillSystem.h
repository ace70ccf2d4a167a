#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"

namespace qel {

/// A skill of any hero, owned or not, as screens show it.
struct SkillShowData {
  std::string skillId, skillType, skillTypeStr, slotId, name, desc;
  // What the skill gives: rows of "SkillAttrEffect"
  std::vector<std::string> attrEffects;
  std::vector<std::string> battleEffectsDesc;
  // 0 while the skill is locked; the texts then describe level 1.
  int level = 1;
  bool lock = false;
  // True when a broken potential makes the skill better.
  bool frame = false;
};

/// Answers the screens' questions about skills.
class SkillSystem : public Actor {
 public:
  using Actor::Actor;

  /// Null for a hero that is not owned, or an empty slot.
  Skill* getSkillBySlotId(std::string_view heroId, std::string_view slotId) const;
  SkillShowData getSkillShowData(std::string_view heroId, std::string_view slotId) const;
  /// The slots that skill screens show, in order; the same for every hero.
  std::vector<std::string> getSkillShowList() const;
  std::vector<SkillShowData> getShowSkillDatas(std::string_view heroId) const;
  /// The skills that a hero performs when shown: the first four of the skill screens.
  std::vector<std::string> getAnimSkillIds(std::string_view heroId) const;
  /// The skill that grows with the hero's stars.
  Skill* getVelarSkill(std::string_view heroId) const;
  std::string getSkillTypeName(std::string_view skillType) const;

 private:
  std::string initialSkill(std::string_view heroId, std::string_view slotId) const;
};

}  // namespace qel
