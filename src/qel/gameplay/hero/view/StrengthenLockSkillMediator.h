#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

/// Shows the skill that a star has just opened, and its hero.
class StrengthenLockSkillMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenedSkill& data);
};

}  // namespace qel
