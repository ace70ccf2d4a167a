#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

class ActivityTask;
class MiniGameActivity;
class TaskListWidget;

/// The goals of a game that visits: tickets for good plays, and gifts along a bar for the sum of all.
class MiniGameRewardListMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const AboutMiniGame& data);

 private:
  const MiniGameActivity* activity() const;
  void refresh();
  void refreshTrack(const MiniGameActivity& game);
  void claim(const ActivityTask& task, bool cumulative);

  std::string _id;
  TaskListWidget* _tasks = nullptr;
};

}  // namespace qel
