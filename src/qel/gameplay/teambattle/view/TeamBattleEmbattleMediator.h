#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/teambattle/model/TeamBattle.h"

namespace qel {

/// The four heroes on their field. A tap on one and on another place lets them change.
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
  std::string _shown;  // the team as it stands there
  int _lifted = 0;     // the cell whose hero goes elsewhere
};

}  // namespace qel
