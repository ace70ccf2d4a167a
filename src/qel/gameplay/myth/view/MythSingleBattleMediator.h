#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

class BattleTeamWidget;
class Figure;
class GridElement;

/// Somebody is in the way: a tug of war, in which the ribbon stands where both sides' strength shares the rope. The
/// player puts the company in order, and sweeps or fights.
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
  /// One of this party, which the player has neither taken nor refused.
  bool sweepWaits() const;
  void showWaitingSweep();
  /// {stageId, combat, enemyStatus} of the party that was chosen; null once nobody stands here.
  Value enemyData() const;
  void showTeam();
  /// Buttons and whatever else belongs to the time before the pull.
  void showControls(bool shown);
  void refreshFighterInfo();
  void refreshTotalHp(double mine, double theirs, bool animated);
  void refreshTeamView(const Value& proposal);
  void saveMythTeam();
  MythSystem::Places places() const;

  void openStage();
  void onClickBattle();
  void onClickSweep();
  void runClash();
  void tryToShowSweep();
  void waitForSweep();
  void handBack();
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
  bool _changed = false, _clashed = false;
  // The team is being put in order there.
  bool _onStage = false;
  std::int64_t _combat = 0;
};

}  // namespace qel
