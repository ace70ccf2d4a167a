#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/stage/api.h"

namespace qel {

class BaseStagePoint;

/// The details of a main or elite point: its enemies and rewards, and the buttons to fight, sweep or change the team.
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
  WipeTarget _target;
};

}  // namespace qel
