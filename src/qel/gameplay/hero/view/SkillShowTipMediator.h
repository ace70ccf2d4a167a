#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

/// Shows all that a skill does; arrows lead to the hero's other skills.
class SkillShowTipMediator : public AnsweringPopup<SkillShowTipLeft> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const SkillShowTip& data);
  void onTouchMaskLayer() override { close({.isBeside = true}); }
  void onBack() override { close(); }

 private:
  void turn(int step);
  void show();
  /// Shows the hero, who performs the skill again and again; nobody for a skill that isn't played in a battle.
  void showHero(const std::string& skillId);
  SkillShowTip _data;
};

}  // namespace qel
