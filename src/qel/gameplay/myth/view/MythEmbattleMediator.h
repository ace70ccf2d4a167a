#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/common/grid/BattleTeamWidget.h"
#include "qel/gameplay/heritage/api.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

/// Arranges the team, which is saved by the button or on leaving. Before a battle the enemies are shown opposite, and
/// the button starts the battle.
class MythEmbattleMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const MythEmbattle& data);
  void onBack() override;

 private:
  MythSystem::Places places() const;
  HeritageTeam hallsForTeam() const;
  void showTeam(const MythSystem::Places& team);
  Node& makePlace(Node& place, const BattleFace* face);
  void showEnemies();
  void refreshEnemyInfo();
  void showDetails(const std::string& hero);
  struct Move {
    std::string buttonText;
    MythSystem::Places team;
  };
  /// What the button in a hero's details does: it puts him into the team or takes him out, so that nobody has to drag.
  Move moveFor(const std::string& hero) const;
  void refreshRulePanel(bool showCombatUp);
  void refreshTeamView(const Value& proposal);
  bool cheakTeamChange() const { return places() != _game.getMythPlayer().getTeam().getPlaces(); }
  void onClickSaveTeam();
  void onClickBattle();

  MythSystem& _system = get<MythSystem>();
  MythGame& _game = _system.getMythGame();
  MythEmbattle _data;
  BattleTeamWidget* _team = nullptr;
  // What the button does in the hero's details that are open.
  Move _move;
  std::int64_t _combat = 0;
  bool _saved = false;
};

}  // namespace qel
