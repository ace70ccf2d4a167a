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

/// The popup before a fight. Stacks of hats show which side is stronger. The player can change his team, then he sweeps
/// or fights.
class InfiniteTowerSingleBattleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const TowerFight& data);
  void onTouchMaskLayer() override {}
  /// The popup can't be left while a sweep has to be confirmed, or while a fight waits for the server's answer.
  void onBack() override {
    if (child("edges").visible()) close();
  }
  void willBeClosed(Payload&) override { saveTeam({}); }

 private:
  /// The element with the enemies; null when they are not on the floor.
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
  // {result, reward} of the sweep, once the server has answered.
  Value _sweep;
  // The team was changed and not saved yet.
  bool _changed = false;
  // Both leaders have clashed in the animation of the sweep.
  bool _clashed = false;
  // The result of the sweep is on the screen.
  bool _isResultShown = false;
  // The server has let the battle begin.
  bool _begun = false;
  std::int64_t _combat = 0;
};

}  // namespace qel
