#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/monthsign/api.h"

namespace qel {

class ScratchCardWidget;

/// The popup of the monthly sign-in: a house with a window for each day. Today's window opens by itself. Beside the
/// house are a scratch card, on days that have one, and the next step with its reward.
class MonthSignInMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenMonthSignIn& data);
  void onTouchMaskLayer() override;
  void didFinishEnterTransition() override;
  void didFinishExitTransition() override;
  void resumeWithData(const Payload& result) override;

 private:
  void refresh();
  Rewards rewardsIn(int window) const;
  void showWindow(int window);
  void showSteps();
  void tapWindow(int window);
  void explainDouble(int window);
  void openTodaysWindow();
  /// Opens the screen for sharing a picture, on days that have one. Returns false on all others.
  bool offerPoster();
  void claimStepReward();

  MonthSignInSystem& _system = get<MonthSignInSystem>();
  std::vector<Node*> _windows;
  // The animation of today's window is running.
  bool _opening = false;
  // The scratch card; null on days without one.
  ScratchCardWidget* _card = nullptr;
  std::function<void()> _closeFunc;
};

}  // namespace qel
