#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/ClubArenaSystem.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// The rivals whom the player can fight in a theme of the club arena.
class ClubArenaRivalsMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OfClubArenaTheme& data);

 private:
  void refresh();
  void fight(const ClubArenaThemeRecord::Rival& rival);
  ClubArenaSystem& _system = get<ClubArenaSystem>();
  std::string _theme;
  std::vector<ClubArenaThemeRecord::Rival> _rivals;
};

}  // namespace qel
