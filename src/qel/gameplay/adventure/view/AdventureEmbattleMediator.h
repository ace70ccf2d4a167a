#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/adventure/api.h"

namespace qel {

/// Who fights a boss the first time, the second and the third: three teams that share the company.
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
