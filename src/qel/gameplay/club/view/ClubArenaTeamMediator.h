#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/ClubArenaSystem.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// The player chooses his heroes for a theme of the club arena. Only heroes whom the theme allows are listed.
class ClubArenaTeamMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OfClubArenaTheme& data);

 private:
  void refresh();
  void toggle(int row);
  ClubArenaSystem& _system = get<ClubArenaSystem>();
  std::string _theme;
  std::vector<std::string> _heroes, _chosen;
  // The most heroes that can be chosen.
  std::size_t _mostHeroes = 0;
};

}  // namespace qel
