#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/task/controller/TaskSystem.h"

namespace qel {

/// The pages of the tasks' screen, one for each tab.
inline constexpr InnerView<> kTaskDailyView{"TaskDailyView"};
inline constexpr InnerView<> kTaskStageView{"TaskStageView"};
inline constexpr InnerView<> kTaskGrowView{"TaskGrowView"};

/// The tasks' screen, with tabs for today, for the chapters, and for tasks that come only once.
class TaskMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenTasks& data);
  void resumeWithData(const Payload& result) override;
  Value linkParameters() const override { return writeFields(OpenTasks{_tab}); }

 private:
  void showTab(TaskTab tab);
  void showRandomHint();
  void checkPlayerLevelup();

  TaskTab _tab = TaskTab::kDaily;
};

}  // namespace qel
