#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// What a fight, or all fights at once, have taken off the Giant.
class ClubBossResultMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ClubBossResult& data);
  void onTouchMaskLayer() override { leave(); }

 private:
  void leave();
  ClubBossResult _data;
};

}  // namespace qel
