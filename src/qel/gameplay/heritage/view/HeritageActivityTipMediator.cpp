/*
 * Fills a scrolling list with one cloned row for each task. Texts, goal and rewards come from the
 * activity's configuration, while progress, status and end time come from the task. The status
 * decides whether a row shows its progress, its done mark or its countdown. A timed row also runs
 * an action of its own that calls showTime again each second.
 */
#include "qel/gameplay/heritage/view/HeritageActivityTipMediator.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/activity/model/ActivityRow.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void HeritageActivityTipMediator::enterWithData(const HeritageTasks& data) {
  Node& list = view().child<ScrollView>("main.tasks").content();
  for (const HeritageTask& task : data.list) showTask(list.add(child("task").clone()).setVisible(true), task);
  child("main.none").setVisible(data.list.empty());
}

void HeritageActivityTipMediator::showTask(Node& row, const HeritageTask& task) {
  const auto& activity = world().config().row<ActivityRow>(task.activityId);
  const Value& words = activity.activityConfig;
  const Value& goal = activity.timeFactor;
  // The hall is named by the goal's inheritPoint, so the row's picture and title follow the
  // configuration and not the task.
  const auto hall = world().config().row<"HeritageHall">(goal["inheritPoint"].view());
  row.child<Sprite>("hall").setPicture(Pictures::get(hall["Icon"].text()));
  row.child<Label>("title").setText(text(hall["HallName"].text()));
  row.child<Label>("target").setText(text(words["Translate_target"].text()));
  row.child<Label>("where").setText(text(words["Translate_reward"].text()));
  get<IconFactory>().fill(row.child("rewards"), world().get<RewardSystem>().getContent(words["reward"].view()),
                          {.size = 56});
  row.child("locked").setVisible(!task.unlocked);
  row.child<Label>("locked.notice").setText(text(words["Translate_notice"].text()));
  if (task.unlocked) showFace(row.child("face"), words["Hero"].text());

  const bool runs = task.status == HeritageTask::Status::kProgress;
  // At least 1, so that a goal of 0 can't cause a division by zero below.
  const double target = std::max(goal["value"].number(), 1.0);
  row.child("progress").setVisible(runs);
  // Capped for the bar: 30 of 120 gives 25, and 150 of 120 gives 100 instead of 125.
  row.child<Bar>("progress.bar").setPercent(static_cast<float>(std::min(100.0, 100.0 * task.progress / target)));
  row.child<Label>("progress.text").setText(numberText(task.progress) + "/" + numberText(target));
  row.child<Label>("progress.share").setText(numberText(floorFixed(100.0 * task.progress / target)) + "%");
  row.child("done").setVisible(task.status == HeritageTask::Status::kOver);
  const bool timed = task.status == HeritageTask::Status::kTimed;
  row.child("timed").setVisible(timed);
  if (!timed) return;
  onTap(row.child("timed.btn_go"), [this, link = words["link"].text()] { openLink(link); });
  showTime(row, task);
  // The sequence waits before it calls, so the direct call above is what fills in the time at
  // first. The task is captured by value because the reference is only known to be good during
  // this call.
  row.run(repeatForever(sequence({delay(1), call(bind([this, &row, task] { showTime(row, task); }))})));
}

void HeritageActivityTipMediator::showTime(Node& row, const HeritageTask& task) {
  // An end time that has passed counts as 0 seconds left.
  const std::int64_t left = std::max<std::int64_t>((task.endTime - world().serverMillis()) / 1000, 0);
  // Only the largest unit is shown: 90,000 seconds are 1 day and 1 hour and show 1 day, while
  // 5,000 seconds show 1 hour.
  const std::int64_t days = left / 86'400, hours = left % 86'400 / 3'600;
  const char* unit = days > 0 ? "Heritage_Days" : hours > 0 ? "Heritage_Hours" : "Heritage_Minutes";
  // Days and hours are rounded down but minutes up, so 61 seconds show 2 minutes and the last
  // second still shows 1.
  row.child<Label>("timed.left")
      .setText(text(unit, Value::map({{"num", days > 0    ? days
                                              : hours > 0 ? hours
                                                          : (left + 59) / 60}})));
}

}  // namespace qel
