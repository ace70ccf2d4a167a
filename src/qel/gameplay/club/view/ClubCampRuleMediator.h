#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The rules of the Seat War on a sheet of paper.
class ClubCampRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override { leave(); }

 private:
  void leave();
};

}  // namespace qel
