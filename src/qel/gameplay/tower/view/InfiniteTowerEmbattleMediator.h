#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/tower/controller/InfiniteTowerSystem.h"
#include "qel/gameplay/tower/view/TowerViews.h"

namespace qel {

class BattleTeamWidget;

/// Edits the tower's team outside a fight. Changes are saved when the player leaves.
class InfiniteTowerEmbattleMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const TowerEmbattle& data);
  void onBack() override { save(); }

 private:
  void refresh();
  void save();

  InfiniteTowerSystem& _system = get<InfiniteTowerSystem>();
  const InfiniteTower& _tower = _system.getInfiniteTower();
  BattleTeamWidget* _team = nullptr;
  bool _changed = false;
};

}  // namespace qel
