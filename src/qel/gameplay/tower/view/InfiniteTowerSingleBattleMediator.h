#pragma once

#include <map>
#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/tower/controller/InfiniteTowerSystem.h"
#include "qel/gameplay/tower/view/TowerViews.h"

namespace qel {

class BattleTeamWidget;
struct BattleFace;
class Figure;

/// Somebody is in the way: whoever wears the taller stack of hats is stronger. The player puts the team in order, and
/// sweeps or fights.
class InfiniteTowerSingleBattleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const TowerFight& data);
  void onTouchMaskLayer() override {}
  /// A sweep wants a word first, and a fight that was asked for its answer.
  void onBack() override {
    if (child("edges").visible()) close();
  }
  void willBeClosed(Payload&) override { saveTeam({}); }

 private:
  const GridElement* element() const;
  const Value& stage() const { return *_stage; }

  std::map<int, BattleFace> enemies() const;
  void showParty();
  void showEnemies();
  void refreshFighterInfo();
  void showHats(const char* panel, Vec2 head, int count, float lean);
  void saveTeam(std::function<void()> then);
  void onTeamChanged();

  void onClickBattle();
  void waitForBattle();
  void onClickSweep();
  void runClash();
  void waitForSweep();
  void tryToShowSweep();
  void showHealth(const Value& result, float seconds);
  void showSweep(const Value& res);
  void confirm(bool again);

  InfiniteTowerSystem& _system = get<InfiniteTowerSystem>();
  const InfiniteTower& _tower = _system.getInfiniteTower();
  TowerFight _data;
  const Value* _stage = nullptr;
  BattleTeamWidget* _team = nullptr;
  Figure *_mine = nullptr, *_theirs = nullptr;
  // {result, reward}, once the server has answered.
  Value _sweep;
  // And not saved
  bool _changed = false;
  bool _clashed = false;
  // How the sweep ended.
  bool _told = false;
  // The fight, by hand.
  bool _begun = false;
  std::int64_t _combat = 0;
};

}  // namespace qel
