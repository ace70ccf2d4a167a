#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/utils/Countdown.h"

namespace qel {

/// What an event point gives, in a few words and pictures, with a button to take it.
class DescRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const DescReward& data);

 private:
  void onClickGet();
  std::string _id;
};

/// Counts down to a moment, and goes when it has come.
class EventPointsTimerMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const EventPointsTimer& data);

 private:
  Countdown _countdown;
};

/// Shows what the heroes got for good.
class EventPointsGetBuffMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const EventPointsBuff& data);
};

}  // namespace qel
