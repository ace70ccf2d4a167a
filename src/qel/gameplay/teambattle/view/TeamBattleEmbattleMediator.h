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
  // The team as it stands there.
  std::string _shown;
  // The cell whose hero goes elsewhere.
  int _lifted = 0;
};

}  // namespace qel
