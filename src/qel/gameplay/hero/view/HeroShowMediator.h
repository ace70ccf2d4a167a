#pragma once

#include "qel/gameplay/hero/view/HeroPage.h"

namespace qel {

enum class EquipViewType;
class HeroAttrWidget;

/// The page about who the hero is. For an owned hero it shows numbers, equipment and relations; for any other, how to
/// get the hero and which skills and souls the hero has.
class HeroShowMediator : public HeroPage {
 public:
  using HeroPage::HeroPage;
  void setupView();
  void refreshView() override;

 private:
  void showOwned(const Hero& hero);
  void showAdvice(const Hero& hero);
  void showEquipment(const Hero& hero);
  /// Lets the pieces of equipment shine once, when the player first sees them unlocked.
  void showFirstOpen();
  void showNotOwned();
  void showSkills();
  void showSouls();
  void onClickMake();
  /// Opens the equipment screen with this piece, or says how to unlock `function`.
  void openEquipment(const char* function, EquipViewType page, int place);

  HeroAttrWidget* _attributes = nullptr;
  std::string _shownHero;
};

}  // namespace qel
