#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// The damage and the rewards of one fight with the club boss, or of all fights that the team fought by itself.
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
