#pragma once

#include "qel/gameplay/hero/view/HeroPage.h"

namespace qel {

enum class EquipViewType;
class HeroAttrWidget;

/// The page about who the hero is. One that belongs to the company shows its numbers, its ties and its equipment; one
/// that does not, how it can be won and what it would bring along.
class HeroShowMediator : public HeroPage {
 public:
  using HeroPage::HeroPage;
  void setupView();
  void refreshView() override;

 private:
  void showOwned(const Hero& hero);
  void showAdvice(const Hero& hero);
  void showTies(const Hero& hero);
  /// Costumes have just come into the game: its pieces shine, once.
  void showFirstOpen();
  void showStranger();
  void showSkills();
  void showSouls();
  void onClickJoin();
  /// The dressing table with that piece, or what opens the function.
  void openPiece(const char* function, EquipViewType page, int place);

  HeroAttrWidget* _attributes = nullptr;
  std::string _shownHero;
};

}  // namespace qel
