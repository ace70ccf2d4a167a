#pragma once

#include "qel/gameplay/myth/view/MythSheetMediator.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

/// Several parties stand here, and only one of them has to move. Once one was chosen, it is that one.
class MythChooseEnemyMediator : public MythSheetMediator {
 public:
  using MythSheetMediator::MythSheetMediator;
  void enterWithData(const MythChoice& data);
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 private:
  void fill(Node& cell, int index, const GridStageEnemy& party, int selected);
  MythChoice _data;
};

}  // namespace qel
