#pragma once

#include <string>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/common/TaskListWidget.h"
#include "qel/gameplay/task/controller/TaskSystem.h"

namespace qel {

class BaseStageMap;

/// The page with the tasks of the chapters: a strip to select a chapter, and the tasks of that chapter. A locked
/// chapter tells what unlocks it.
class TaskStageMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();
  void refreshView() override;

 private:
  void updateView();
  void buildStrip();
  void showBubble();
  void showEventPoints();
  void refreshCell(int chapter);
  void select(int chapter);
  void showChapter();
  void showHint();
  const BaseStageMap& chapter(int index) const;
  bool isDone(int chapter) const;
  Node& cell(int chapter) const { return child("card.strip").child("chapter" + std::to_string(chapter)); }

  TaskSystem& _system = get<TaskSystem>();
  TaskListWidget* _list = nullptr;
  // The widget to which the event points of the selected chapter are bound.
  BaseWidget* _eventPoints = nullptr;
  int _selected = 0;
  // The number of chapters on the strip.
  int _count = 0;
  // Server seconds when the last hint was shown.
  double _hintTime = 0;
};

}  // namespace qel
