#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/TaskRowWidget.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

class TaskListWidget;

/// The goals of a game: tasks for good plays, and gifts along a bar for the sum of all plays. Each game that visits has
/// its own goals; those of the kite fight are set by the player's club.
class MiniGameRewardListMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MiniGameId& data);

 private:
  struct Goal {
    // The id of the task. For a gift of the kite fight, the sum of scores that earns it.
    std::string id;
    std::string title, desc;
    // A row of "Reward"
    std::string reward;
    TaskRow::State state = TaskRow::State::Going;
    double done = 0, needed = 0;
  };
  struct Goals {
    std::vector<Goal> tasks, gifts;
    double total = 0;
    // The text that says which plays `total` counts.
    const char* totalName = "Plumber_UI8";
  };
  Goals goals() const;
  void refresh();
  void refreshTrack(const Goals& all);
  void claim(const std::string& id, bool isGift);

  std::string _id;
  TaskListWidget* _tasks = nullptr;
};

}  // namespace qel
