#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/adventure/api.h"

namespace qel {

/// The screen with the three teams for a boss's three fights. No hero stands in two of them.
class AdventureEmbattleMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const AdventureTeams& data);
  void didFinishLaunching() override { notifyWaiting("enter_team_view"); }

 private:
  void showTab(int team);
  AdventureTeams _data;
};

}  // namespace qel
