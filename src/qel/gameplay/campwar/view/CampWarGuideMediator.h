#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Whose the hall is, and the two things to know before the first march. It goes by itself.
class CampWarGuideMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override;

 private:
  bool _mayClose = false;
};

}  // namespace qel
