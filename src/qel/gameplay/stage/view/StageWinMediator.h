#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

class BaseStagePoint;

/// The result of a won fight: its stars and rewards, and buttons to go on.
class StageWinMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

  void enterWithData(const StageWin& data);
  /// Taps beside the popup do nothing, because the player has to choose one of the buttons.
  void onTouchMaskLayer() override {}
  void onBack() override { leave(); }

 private:
  void showStars(int stars, int most);
  void showRewards();
  void showExp();
  std::string nextFight(const BaseStagePoint& won) const;
  /// Goes back to the map, or straight into the fight of the point `toFight`.
  void leave(const std::string& toFight = {});

  StageWin _data;
};

}  // namespace qel
