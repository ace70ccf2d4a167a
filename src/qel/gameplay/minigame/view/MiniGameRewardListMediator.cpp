#include "qel/gameplay/minigame/view/MiniGameRewardListMediator.h"

#include "common/Fields.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TaskListWidget.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {
namespace {

/// What can be claimed first, what is claimed last.
int order(const ActivityTask& task) {
  switch (task.getStatus()) {
    case ActivityTaskStatus::kFinishNotGet:
      return 0;
    case ActivityTaskStatus::kUnfinish:
      return 1;
    case ActivityTaskStatus::kGet:
      return 2;
    default:
      return 3;
  }
}

double targetOf(const ActivityTask& task) {
  const auto& values = task.getTaskValueList();
  return values.empty() ? 0 : values.front().targetValue;
}

}  // namespace

void MiniGameRewardListMediator::enterWithData(const AboutMiniGame& data) {
  _id = data.game;
  _tasks = &bindWidget<TaskListWidget>("main.list");
  mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) { refresh(); });
  mapEvent<ActivityEvent>(EVT_ACTIVITY_CLOSE, [this](const ActivityEvent& closed) {
    if (closed.activityId == _id) close();
  });
  refresh();
}

const MiniGameActivity* MiniGameRewardListMediator::activity() const {
  return dynamic_cast<const MiniGameActivity*>(get<MiniGameSystem>().getActivityById(_id));
}

void MiniGameRewardListMediator::refresh() {
  const MiniGameActivity* game = activity();
  if (!game) return;
  std::vector<const ActivityTask*> tasks = game->getTaskList();
  std::stable_sort(tasks.begin(), tasks.end(),
                   [](const auto* one, const auto* other) { return order(*one) < order(*other); });
  std::vector<TaskRow> rows;
  for (const ActivityTask* task : tasks) {
    const auto& values = task->getTaskValueList();
    rows.push_back({.title = task->getName(),
                    .desc = task->getDesc(),
                    .rewards = world().get<RewardSystem>().getContent(task->getReward()),
                    .state = task->getStatus() == ActivityTaskStatus::kFinishNotGet ? TaskRow::State::Ready
                             : task->getStatus() == ActivityTaskStatus::kGet        ? TaskRow::State::Received
                                                                                    : TaskRow::State::Going,
                    .done = values.empty() ? 0 : static_cast<std::int64_t>(values.front().currentValue),
                    .needed = static_cast<std::int64_t>(targetOf(*task)),
                    .claim = [this, task] { claim(*task, false); }});
  }
  _tasks->show(rows);
  refreshTrack(*game);
}

/// Each gift stands where its sum lies on the bar.
void MiniGameRewardListMediator::refreshTrack(const MiniGameActivity& game) {
  const auto steps = game.getFinalTaskList();
  Node& track = child("main.track");
  track.setVisible(!steps.empty());
  if (steps.empty()) return;
  const double top = targetOf(*steps.back()), total = game.getTotalScore();
  setText("main.track.total", text("Plumber_UI8") + " " + GameStyle::amountText(static_cast<std::int64_t>(total)));
  auto& bar = track.child<Bar>("bar");
  bar.setPercent(static_cast<float>(std::min(total / top, 1.0) * 100));
  Node& gifts = track.child("gifts");
  gifts.removeChildren();
  for (const ActivityTask* step : steps) {
    Node& gift = gifts.add(child("gift").clone());
    gift.setVisible(true);
    gift.setPosition(static_cast<float>(targetOf(*step) / top) * bar.size().width, gifts.size().height / 2);
    gift.child<Label>("score").setText(GameStyle::amountText(static_cast<std::int64_t>(targetOf(*step))));
    const Rewards rewards = world().get<RewardSystem>().getContent(step->getReward());
    auto& cell = gift.child<Cell>("cell");
    const bool ready = step->getStatus() == ActivityTaskStatus::kFinishNotGet;
    if (!rewards.empty()) get<IconFactory>().show(cell, rewards.front(), {.tips = !ready, .size = 54});
    gift.child("taken").setVisible(step->getStatus() == ActivityTaskStatus::kGet);
    gift.child("new").setVisible(ready);
    if (ready) onTap(cell, [this, step] { claim(*step, true); });
  }
}

void MiniGameRewardListMediator::claim(const ActivityTask& task, bool cumulative) {
  auto& games = get<MiniGameSystem>();
  const auto got = bind([this](const Value& answer) {
    refresh();
    popup(kGetRewardView, {.rewards = readFields<Rewards>(answer["data"]["reward"])});
  });
  if (cumulative)
    games.requestActivityGameGetCumulativeReward(_id, task.getId(), got);
  else
    games.requestActivityGameGetReward(_id, task.getId(), got);
}

}  // namespace qel
