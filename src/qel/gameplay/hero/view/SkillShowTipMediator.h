#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

/// One skill after another, with all that it does.
class SkillShowTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const SkillShowTip& data);

 private:
  void turn(int step);
  void show();
  SkillShowTip _data;
};

/// The skill that a star has just opened, before the eyes of its hero.
class StrengthenLockSkillMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const LockSkill& data);
};

}  // namespace qel
