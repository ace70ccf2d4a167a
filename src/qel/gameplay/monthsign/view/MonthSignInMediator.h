#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/monthsign/api.h"

namespace qel {

class ScratchCardWidget;

/// A house with a window for each evening of the month. Today's opens by itself; beside it hangs a card to wipe, on
/// days that have one, and the step that many evenings lead to.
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
  Rewards insideOf(int window) const;
  void showWindow(int window);
  void showSteps();
  void tapWindow(int window);
  void tellDouble(int window);
  void openTodaysWindow();
  /// Some evenings have a poster to keep. False on all others.
  bool offerPoster();
  void takeStep();

  MonthSignInSystem& _system = get<MonthSignInSystem>();
  std::vector<Node*> _windows;
  // Today's
  bool _opening = false;
  // Null on days without one.
  ScratchCardWidget* _card = nullptr;
  std::function<void()> _closeFunc;
};

}  // namespace qel
