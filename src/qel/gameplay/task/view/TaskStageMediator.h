#pragma once

#include <string>

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/common/TaskListWidget.h"
#include "qel/gameplay/task/controller/TaskSystem.h"

namespace qel {

class BaseStageMap;

/// The chapters on a strip, and the tasks of the one that is chosen; a closed one says what opens it.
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
  // Holds what lies about in the chosen chapter.
  BaseWidget* _finds = nullptr;
  int _selected = 0;
  // Of chapters on the strip.
  int _count = 0;
  double _hintTime = 0;
};

}  // namespace qel
