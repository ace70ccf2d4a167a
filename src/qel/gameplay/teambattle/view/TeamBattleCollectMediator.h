#pragma once

#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/teambattle/model/TeamBattle.h"

namespace qel {

/// The heroes beside whom the player has fought, with a tab for each hero type, and their rewards.
class TeamBattleCollectMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();

 private:
  void refresh();
  std::vector<TeamBattleCollect> entriesOfTab(int tab) const;
  void fill(Node& cell, const TeamBattleCollect& entry);
  int _tab = 1;
};

}  // namespace qel
