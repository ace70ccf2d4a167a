#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

class BaseStagePoint;

/// A won fight: its stars, what it gave, and the way on.
class StageWinMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

  void enterWithData(const StageWin& data);
  // The way on is one of the buttons.
  void onTouchMaskLayer() override {}
  void onBack() override { leave(); }

 private:
  void showStars(int stars, int most);
  void showRewards();
  void showExp();
  std::string nextFight(const BaseStagePoint& won) const;
  /// To the map, or straight into another fight.
  void leave(const std::string& toFight = {});

  StageWin _data;
};

}  // namespace qel
