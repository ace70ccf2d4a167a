#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"

namespace qel {

class TaskModel;

/// The Ladder's main screen: the player's figure hangs on a ladder as high as his points are, below the next grade.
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
