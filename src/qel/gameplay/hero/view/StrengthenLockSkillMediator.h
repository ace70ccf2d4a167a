#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

/// The skill that a star has just opened, before the eyes of its hero.
class StrengthenLockSkillMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const LockSkill& data);
};

}  // namespace qel
