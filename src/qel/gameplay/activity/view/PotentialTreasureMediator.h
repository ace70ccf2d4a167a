#pragma once

#include "qel/base/BaseViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/PotentialTreasureActivity.h"

namespace qel {

class CostWidget;

/// What a stone held: to take, to double, and of a large one to go on with.
inline constexpr View<> kPotentialTreasureShowRewardView{"PotentialTreasureShowRewardView"};

/// The two stones. A tap breaks one; what it held must be taken before the next.
class PotentialTreasureMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();
  void refreshView() override;

 private:
  const PotentialTreasureActivity* stones() const;
  void showTime();
  void breakFree();
  /// `sure` when the button that names the price was tapped.
  void breakLarge(bool sure);
  void draw(int type);
  /// Breaks it before the player's eyes, unless they have seen enough of that.
  void reveal();
  void showReward();

  CostWidget *_sooner = nullptr, *_large = nullptr;
  bool _busy = false;
};

class PotentialTreasureShowRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override {}  // it is taken, or it waits

 private:
  void refresh();
  void act(int operation, int obtainType = 0);
  void doubleIt();
  void goOn();
  const PotentialTreasureActivity* stones() const;

  CostWidget *_double = nullptr, *_more = nullptr;
  bool _asked = false;
};

}  // namespace qel
