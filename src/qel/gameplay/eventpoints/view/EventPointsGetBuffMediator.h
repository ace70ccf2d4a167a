#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/eventpoints/api.h"

namespace qel {

/// The popup about a skill that an event point has given to all heroes for good.
class EventPointsGetBuffMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const EventPointsBuff& data);
};

}  // namespace qel
