#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/utils/Countdown.h"

namespace qel {

/// The popup that counts down to a moment and then closes.
class EventPointsTimerMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const EventPointsTimer& data);

 private:
  std::string getTimeText(double seconds) const;
  Countdown _countdown;
};

}  // namespace qel
