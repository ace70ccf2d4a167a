#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/tower/controller/InfiniteTowerSystem.h"

namespace qel {

class GridLayer;
class HeadSlots;
class TopInfoWidget;

/// The tower's main screen: the cells of the present floor, and the team at the side.
class InfiniteTowerMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void didFinishLaunching() override;
  void resumeWithData(const Payload&) override { showTeam(); }

 private:
  void beginDay();
  void onSynced(const Value& data);
  void dropNextFloor();
  void showFloor();
  void showTeam();
  void onTouchCell(GridPos pos);
  void act(const char* action, GridPos pos);
  void onPicked(const Value& picked);

  void offerDifficulties(GridPos pos);
  void showHats();
  void onClickFight();

  void swapSlots(int from, int to);
  void onClickRule();
  void showPendingSweep();
  void showHowToBegin();

  InfiniteTowerSystem& _system = get<InfiniteTowerSystem>();
  const InfiniteTower& _tower = _system.getInfiniteTower();
  GridLayer* _layer = nullptr;
  HeadSlots* _heads = nullptr;
  TopInfoWidget* _top = nullptr;
  // The wave of the team that is shown, from 1, and the floor and the highest floor as they were last shown; 0 before
  // that.
  int _wave = 1, _floor = 0, _best = 0;
  // The position of the enemies whose difficulty the player is choosing.
  GridPos _choice;
  // The selected difficulty, from 1.
  int _difficulty = 1;
};

}  // namespace qel
