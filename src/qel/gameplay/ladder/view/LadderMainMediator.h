#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"

namespace qel {

class TaskModel;

/// The Ladder itself: you hang where you stand, and up there is the next grade.
class LadderMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowLadder& data);
  void onBack() override;
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  void refresh();
  void showStanding(const LadderStanding& standing);
  void showTasks();
  void showTask(Node& cell, const TaskModel& task);

  LadderMatchSystem& _system = get<LadderMatchSystem>();
};

}  // namespace qel
