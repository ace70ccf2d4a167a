#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/eventpoints/api.h"

namespace qel {

/// Shows the skill that the heroes got for good.
class EventPointsGetBuffMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const EventPointsBuff& data);
};

}  // namespace qel
