#pragma once

#include <map>
#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/teambattle/model/TeamBattle.h"

namespace qel {

/// Places the four heroes for the fight. A tap on a hero and another on a cell moves the hero, or swaps two.
class TeamBattleEmbattleMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();

 private:
  void onClickCell(int cell);
  void refresh();
  void refreshTeam();
  int slotAt(int cell) const;
  TeamBattle::Places _places;
  // The members' role ids, by slot.
  std::map<int, std::string> _members;
  // The members and their heroes when the screen was last filled, to notice changes.
  std::string _shown;
  // The cell of the hero who is being moved; 0 for none.
  int _lifted = 0;
};

}  // namespace qel
