#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/develop/SkillSystem.h"
#include "qel/gameplay/hero/controller/SkillOffer.h"
#include "qel/gameplay/hero/view/HeroPage.h"

namespace qel {

class Cell;
class CostWidget;

/// The page of a hero's six skills: what each does, what its next levels cost, and one button that raises all of them.
class StrengthenSkillMediator : public HeroPage {
 public:
  using HeroPage::HeroPage;
  void setupView();
  void refreshView() override;
  void choose(const std::string& slotId);

 private:
  void select(int place);
  void showSkills();
  void showInfo();
  void showOffer();
  void showCard(const SkillShowData& skill);
  void flipCard();
  void openDetails();
  void onClickUp();
  void onClickAll();
  void showFirstGuide();
  void onRisen(const std::string& slotId);
  void animateRisenSkills();
  void animateRise(int place, int from);

  const std::string& slot() const { return _slots[static_cast<std::size_t>(_selected - 1)]; }
  int levelsPerTap() const;
  SkillOffer offer() const;
  std::string whyNoHigher() const;

  std::vector<std::string> _slots;
  std::vector<Node*> _tiles;
  int _selected = 1;
  // The skill levels that the screen last showed, by slot.
  std::map<std::string, int> _levels;
  CostWidget* _points = nullptr;
  CostWidget* _gold = nullptr;
};

}  // namespace qel
