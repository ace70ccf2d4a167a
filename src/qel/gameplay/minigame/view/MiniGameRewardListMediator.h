#pragma once

#include <string>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/TaskRowWidget.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

class TaskListWidget;

/// The goals of a game: tickets for good plays, and gifts along a bar for the sum of all. A game that visits has its
/// own; those of the kite fight are the club's, for a week.
class MiniGameRewardListMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const AboutMiniGame& data);

 private:
  struct Goal {
    // Of its task, or its sum.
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
  };
  Goals goals() const;
  void refresh();
  void refreshTrack(const Goals& all);
  void claim(const std::string& id, bool isGift);

  std::string _id;
  TaskListWidget* _tasks = nullptr;
};

}  // namespace qel
