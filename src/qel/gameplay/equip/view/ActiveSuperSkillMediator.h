#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/equip/view/EquipPopups.h"

namespace qel {

/// A trick as it was and as a bond makes it, both at the level that the hero has it now.
class ActiveSuperSkillMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const SuperSkill& data);

 private:
  void showSkill(const std::string& side, const std::string& skillId, int level);
};

}  // namespace qel
