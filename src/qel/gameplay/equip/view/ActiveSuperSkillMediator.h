#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/equip/view/EquipPopups.h"

namespace qel {

/// A skill, and the one that a relation puts in its place, both at the skill's level.
class ActiveSuperSkillMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const SuperSkill& data);

 private:
  void showSkill(const std::string& side, const std::string& skillId, int level);
};

}  // namespace qel
