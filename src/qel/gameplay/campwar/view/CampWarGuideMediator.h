#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The four camps' homes, and two things to know before the first march. The popup closes by itself after a while.
class CampWarGuideMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override;

 private:
  bool _mayClose = false;
};

}  // namespace qel
