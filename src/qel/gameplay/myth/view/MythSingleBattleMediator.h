#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

class BattleTeamWidget;
class Figure;
class GridElement;

/// The popup before a fight, drawn as a tug of war: the ribbon on the rope shows which side is stronger. The player
/// arranges his team, then sweeps or fights.
class MythSingleBattleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenMythFight& data);
  void onTouchMaskLayer() override {}
  void onBack() override;
  void willBeClosed(Payload&) override { saveMythTeam(); }
  void resumeWithData(const Payload&) override { showTeam(); }

 private:
  GridPos pos() const { return GridPos::of(_data.pos); }
  const GridElement* element() const;
  void onRunRefreshed();
  /// Whether a sweep against this party waits for the player to accept or refuse it.
  bool sweepWaits() const;
  void showWaitingSweep();
  /// {stageId, combat, enemyStatus} of the party that was chosen; null once nobody stands here.
  Value enemyData() const;
  void showTeam();
  /// Shows or hides the buttons, which the player only needs before a sweep.
  void showControls(bool shown);
  void refreshFighterInfo();
  void refreshTotalHp(double mine, double theirs, bool animated);
  void refreshTeamView(const Value& proposal);
  void saveMythTeam();
  MythSystem::Places places() const;

  void openTeamScreen();
  void onClickBattle();
  void onClickSweep();
  void runClash();
  void tryToShowSweep();
  void waitForSweep();
  void showStartAgain();
  void showSweep(const Value& res);
  void confirm(bool accept);

  MythSystem& _system = get<MythSystem>();
  MythGame& _game = _system.getMythGame();
  OpenMythFight _data;
  BattleTeamWidget* _team = nullptr;
  Node* _result = nullptr;
  Figure *_mine = nullptr, *_theirs = nullptr;
  // {result, reward}, once the server has answered.
  Value _sweep;
  // `_changed`: the team isn't saved yet. `_clashed`: the animation of the sweep has ended.
  bool _changed = false, _clashed = false;
  // The player is arranging the team in kMythEmbattleView.
  bool _isArranging = false;
  std::int64_t _combat = 0;
};

}  // namespace qel
