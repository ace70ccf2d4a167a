#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/utils/Countdown.h"

namespace qel {

/// Counts down to a moment, then closes.
class EventPointsTimerMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const EventPointsTimer& data);

 private:
  std::string getTimeText(double seconds) const;
  Countdown _countdown;
};

}  // namespace qel
