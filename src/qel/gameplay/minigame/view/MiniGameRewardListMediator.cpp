/*
 * Draws one game's goals and sends the player's claims. `refresh` has `goals` build a fresh
 * picture from the models, then shows it as task rows and as gifts along the bar. Only the id and
 * the list widget are kept between refreshes, so both must be set before the first one, and a
 * player sync or a successful claim simply runs it again. Taps on what is ready go to `claim`,
 * which picks the request by the kind of game.
 */
#include "qel/gameplay/minigame/view/MiniGameRewardListMediator.h"

#include <algorithm>

#include "common/Fields.h"
#include "common/Number.h"
#include "engine/Layout.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/base/Service.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TaskListWidget.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/ClubPlaneGame.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {
namespace {

/// A template, because tasks of activities and tasks of clubs have status types of their own.
template <class Status>
TaskRow::State stateOf(Status status) {
  if (status == Status::kFinishNotGet) return TaskRow::State::Ready;
  return status == Status::kGet ? TaskRow::State::Received : TaskRow::State::Going;
}

/// For sorting: rewards that can be claimed come first, claimed ones last.
int order(TaskRow::State state) { return state == TaskRow::State::Ready ? 0 : state == TaskRow::State::Going ? 1 : 2; }

}  // namespace

void MiniGameRewardListMediator::enterWithData(const MiniGameId& data) {
  _id = data.game;
  _tasks = &bindWidget<TaskListWidget>("main.list");
  mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) { refresh(); });
  mapEvent<ActivityEvent>(EVT_ACTIVITY_CLOSE, [this](const ActivityEvent& closed) {
    if (closed.activityId == _id) close();
  });
  refresh();
}

// Brings two unlike sources into one form: a visiting activity has tasks and final tasks, the
// club's game has tasks and a table of score steps. An id that fits neither gives empty lists.
MiniGameRewardListMediator::Goals MiniGameRewardListMediator::goals() const {
  const auto goalOf = [](const auto& task) {
    // Progress comes from the first value alone; a task without values shows 0 of 0.
    const auto& values = task.getTaskValueList();
    return Goal{task.getId(),
                task.getName(),
                task.getDesc(),
                task.getReward(),
                stateOf(task.getStatus()),
                values.empty() ? 0 : values.front().currentValue,
                values.empty() ? 0 : values.front().targetValue};
  };
  Goals all;
  const auto& games = get<MiniGameSystem>();
  if (const auto* visit = dynamic_cast<const MiniGameActivity*>(games.getActivityById(_id))) {
    all.total = visit->getTotalScore();
    for (const ActivityTask* task : visit->getTaskList()) all.tasks.push_back(goalOf(*task));
    for (const ActivityTask* task : visit->getFinalTaskList()) all.gifts.push_back(goalOf(*task));
  } else if (const auto* kites = dynamic_cast<const ClubPlaneGame*>(games.getGameById(_id))) {
    all.total = kites->getWeeklyTotalScore();
    all.totalName = "MiniGame_WeekTotal";
    for (const auto& task : kites->getTaskList().getTaskList()) all.tasks.push_back(goalOf(*task));
    // The steps are counted from 1, and the first missing index ends the loop.
    for (std::size_t i = 1; const ClubPlaneGameScore* step = kites->getScoreList().getDataByIndex(i); ++i) {
      // This text is looked up among the rewarded scores and later sent back by `claim` as
      // `score`, so both uses depend on its format.
      const std::string id = numberText(step->amount);
      const bool taken = kites->getWeeklyRewardedScore().contains(id);
      // Taken is tested first, since a claimed step still has a sufficient total. With a total of
      // 500, a claimed step at 300 is Received, an unclaimed one at 500 Ready and one at 800
      // Going.
      all.gifts.push_back({.id = id,
                           .reward = step->rewardId,
                           .state = taken                       ? TaskRow::State::Received
                                    : all.total >= step->amount ? TaskRow::State::Ready
                                                                : TaskRow::State::Going,
                           .needed = step->amount});
    }
  }
  // Only the tasks are sorted; the gifts keep their order, because `refreshTrack` takes the last
  // one as the end of the bar.
  std::ranges::stable_sort(all.tasks,
                           [](const Goal& one, const Goal& other) { return order(one.state) < order(other.state); });
  return all;
}

void MiniGameRewardListMediator::refresh() {
  const Goals all = goals();
  std::vector<TaskRow> rows;
  for (const Goal& goal : all.tasks)
    rows.push_back({.title = goal.title,
                    .desc = goal.desc,
                    .rewards = world().get<RewardSystem>().getContent(goal.reward),
                    .state = goal.state,
                    .done = static_cast<std::int64_t>(goal.done),
                    .needed = static_cast<std::int64_t>(goal.needed),
                    .claim = [this, id = goal.id] { claim(id, false); }});
  _tasks->show(rows);
  refreshTrack(all);
  // The card ends below its last row; where there are many, the list scrolls.
  constexpr float kHead = 116, kTrack = 144, kRow = 76, kMost = 590;
  // With gifts and three rows this is 116 + 144 + 228 = 488; five rows would give 640 and are held
  // to 590.
  const float height = kHead + (all.gifts.empty() ? 0 : kTrack) + kRow * static_cast<float>(rows.size());
  child("main").setSize({child("main").size().width, std::min(height, kMost)});
}

/// Shows the bar for the sum of all scores. Each gift stands at the sum that earns it.
void MiniGameRewardListMediator::refreshTrack(const Goals& all) {
  Node& track = child("main.track");
  track.setVisible(!all.gifts.empty());
  if (all.gifts.empty()) return;
  // The last gift sets the full length of the bar, so the gifts must come in rising order and the
  // last must need more than 0.
  const double top = all.gifts.back().needed;
  setText("main.track.total", text(all.totalName) + " " + GameStyle::amountText(static_cast<std::int64_t>(all.total)));
  auto& bar = track.child<Bar>("bar");
  bar.setPercent(static_cast<float>(std::min(all.total / top, 1.0) * 100));
  Node& gifts = track.child("gifts");
  gifts.removeChildren();
  for (const Goal& goal : all.gifts) {
    Node& gift = gifts.add(child("gift").clone());
    gift.setVisible(true);
    gift.child<Label>("score").setText(GameStyle::amountText(static_cast<std::int64_t>(goal.needed)));
    const Rewards rewards = world().get<RewardSystem>().getContent(goal.reward);
    auto& cell = gift.child<Cell>("cell");
    const bool ready = goal.state == TaskRow::State::Ready;
    // Only the first reward gets an icon. Its tips are off while the gift is ready, because a tap
    // then claims it.
    if (!rewards.empty()) get<IconFactory>().show(cell, rewards.front(), {.tips = !ready, .size = 54});
    gift.child("taken").setVisible(goal.state == TaskRow::State::Received);
    gift.child("new").setVisible(ready);
    if (ready) onTap(cell, [this, id = goal.id] { claim(id, true); });
  }
  // The layout runs now, because later it would move the gifts to the middle.
  adjustLayoutAround(gifts);
  // Child i belongs to gift i, since the node was emptied and refilled in that order. On a bar 400
  // wide, a gift at 300 of 600 stands at 200.
  for (std::size_t i = 0; i < all.gifts.size(); ++i)
    gifts.children()[i]->setPosition(static_cast<float>(all.gifts[i].needed / top) * bar.size().width,
                                     gifts.size().height / 2);
}

void MiniGameRewardListMediator::claim(const std::string& id, bool isGift) {
  auto& games = get<MiniGameSystem>();
  const auto got = bind([this](const Value& answer) {
    if (!Service::succeeded(answer)) return;
    refresh();
    popup(kGetRewardView, {.rewards = readFields<Rewards>(answer["data"]["reward"])});
  });
  // The club's game takes one request for both kinds and tells them apart by `op`; activities have
  // a request for each.
  if (games.getGameById(_id))
    games.requestClubGameCustom(
        _id, isGift ? Value::map({{"op", "week"}, {"score", id}}) : Value::map({{"op", "task"}, {"taskId", id}}), got);
  else if (isGift)
    games.requestActivityGameGetCumulativeReward(_id, id, got);
  else
    games.requestActivityGameGetReward(_id, id, got);
}

}  // namespace qel
