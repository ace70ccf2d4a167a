#pragma once

#include "qel/gameplay/myth/view/MythCellMediator.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

/// Several parties of enemies, of which the player has to defeat one. The first choice is final.
class MythChooseEnemyMediator : public MythCellMediator {
 public:
  using MythCellMediator::MythCellMediator;
  void enterWithData(const MythChoice& data);
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 private:
  void fill(Node& cell, int index, const GridStageEnemy& party, int selected);
  MythChoice _data;
};

}  // namespace qel
