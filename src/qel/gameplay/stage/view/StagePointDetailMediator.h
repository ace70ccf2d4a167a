#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

class BaseStagePoint;

/// What waits at a point, of the play or of the gala, and the ways to win it: fight, sweep, another team.
class StagePointDetailMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;

  void enterWithData(const OpenPoint& data);
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  void refresh();
  void refreshTries();
  void showScene();
  void wipe(int times);

  const BaseStagePoint* _point = nullptr;
};

}  // namespace qel
