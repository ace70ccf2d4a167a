#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"

namespace qel {

/// Two ladders and one rope: the light searches the other one until somebody steps out of the dark.
class LadderMatchMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void onBack() override;

 private:
  void found();
  void showRival();
  void tick();
  void startBanpick();

  LadderMatchSystem& _system = get<LadderMatchSystem>();
  int _seconds = 0, _waited = 0;
  bool _matched = false, _started = false;
};

}  // namespace qel
