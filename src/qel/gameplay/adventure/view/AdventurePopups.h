#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/adventure/api.h"
#include "qel/gameplay/adventure/controller/AdventureSystem.h"

namespace qel {

/// The way so far: what each stop earns, how its boss stands, and the button that sends the company there.
class AdventureMapMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();

 private:
  const AdventureStage& stage() const { return get<AdventureSystem>().stage(); }
  void refresh();
  void fill(Node& cell, const std::string& point);
  void go(const std::string& point);
  std::vector<std::string> _points;
};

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

/// What may lie in a box, when it opens, and two ways to have its place free before.
class AdventureBoxMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenAdventureBox& data);
};

}  // namespace qel
