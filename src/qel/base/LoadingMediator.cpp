/*
 * Runs the parts of a loading job one at a time and turns their weights into one progress bar.
 * Entering sums the weights, notes the time and sets up the hero; the first part starts only when
 * the launch has finished. The end of each part adds its weight and schedules the next, and after
 * the last one the screen waits out its minimum time before it hands over to onCompleted.
 */
#include "qel/base/LoadingMediator.h"

#include <algorithm>

#include "common/Log.h"
#include "common/Number.h"
#include "common/OneOf.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/Backdrop.h"
#include "engine/Figure.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"
#include "qel/base/AlertView.h"
#include "timesharding/TaskBuilder.h"

namespace qel {

namespace {

constexpr float kHeroScale = 1.5f;

}  // namespace

std::string randomLoadingScreen(World& world, const Value& screens) {
  if (screens.empty()) return {};
  return oneOf(world.random(), screens).text();
}

// The table holds milliseconds: a WaitingTime of 2500 gives 2.5.
double loadingSeconds(World& world, std::string_view screen) {
  return world.config().row<"Loading">(screen)["WaitingTime"].number() / 1000;
}

void LoadingMediator::enterWithData(const Loading& data) {
  _data = data;
  for (const Loading::Part& part : _data.loadingTask) _total += part.weight;
  _startedAt = client().clock().seconds();
  showHero();
  showProgress(0);
}

void LoadingMediator::showHero() {
  const auto named = world().config().row<"Loading">(_data.screen);
  // A screen name without a row falls back to the default row that Loading itself names.
  const auto screen = named.isNull() ? world().config().row<"Loading">(Loading().screen) : named;
  const std::string hero = screen["HeroId"].text();
  Backdrop& backdrop = view().child<Backdrop>("backgroundBG");
  Figure& figure = backdrop.make<Figure>(hero, kHeroScale);
  figure.setPosition(backdrop.podium());
  figure.play("stand", true);
  // The title is the hero's name in rows of the type "HERO", and a text of the type in all others. An unknown type gets
  // the title of tips for newcomers.
  const std::string title = screen["Type"].view() == "HERO" ? hero + "_Name" : "Loading_" + screen["Type"].text();
  setText("main.title", world().strings().find(title).value_or(text("Loading_GUIDENEWBEE")));
  const auto speak = [this, lines = &screen["Content"]] {
    const auto line = world().random().random(static_cast<int>(lines->size())) - 1;
    setText("main.tip", text(lines->at(static_cast<std::size_t>(line)).text()));
  };
  speak();
  every(static_cast<float>(screen["Interval"].number(3)), speak);
}

void LoadingMediator::startNextPart() {
  // Destroys the task that ended before. This is possible here because the call comes in through
  // after(), when that task is no longer running.
  _task.reset();
  if (_place == _data.loadingTask.size()) return finish();
  const Loading::Part& part = _data.loadingTask[_place++];
  const double weight = part.weight;
  std::unique_ptr<Task> task = part.task ? part.task() : nullptr;
  const auto ended = [this, weight] {
    _done += weight;
    showProgress(0);
    // The task that has just ended may still be on the stack.
    after(0, [this] { startNextPart(); });
  };
  // A part without a task takes the same way as a finished one, so its weight counts and the next
  // part still starts through after().
  if (!task) return ended();

  // A failed task never ends by itself. As a part of a composite task it counts as ended, so that the work goes on.
  _task = TaskBuilder::buildParalelTask(0, [&](TaskBuilder& work) { work.ADD_TASK(1, std::move(task)); });
  Task::Listener listener;
  listener.onProgress = [this, weight](Task&, double progress) { showProgress(progress * weight); };
  // Errors up to Warning are recovered from, so the part can go on. Graver ones are only logged
  // here; a task that aborts brings up the alert, whose answer reboots the client.
  listener.onError = [](Task& task, const std::string& error, TaskErrorLevel level) {
    Log("loading").warn("{}", error);
    if (level <= TaskErrorLevel::Warning) task.recoveryFromError();
  };
  listener.onCompleted = [ended](Task&) { ended(); };
  listener.onAbort = [this](Task&) {
    popup(kAlertView,
          {.title = text("Loading_Title"), .content = text("Loading_Failed"), .sureBtn = true, .notMaskClose = true},
          [this](const AlertAnswer&) { client().reboot(); });
  };
  // The listener is in place before the start, so nothing the task reports right away is lost.
  _task->setTaskListener(std::move(listener));
  _task->start(client().stage().scheduler());
}

// `ofPart` is the running part's share of its own weight, on top of the finished parts. With
// weights 3 and 1 and the second part half done, (3 + 0.5) / 4 sets the bar to 87.5. Without any
// weight the bar is full.
void LoadingMediator::showProgress(double ofPart) {
  const double share = _total > 0 ? std::clamp((_done + ofPart) / _total, 0.0, 1.0) : 1;
  view().child<Bar>("main.bar").setPercent(static_cast<float>(share * 100));
  setText("main.percent", numberText(floorFixed(share * 100)) + "%");
}

void LoadingMediator::finish() {
  showProgress(0);
  const double shown = client().clock().seconds() - _startedAt;
  // With a minimum of 3 seconds and 1.2 already shown, 1.8 remain; a longer load leaves 0.
  after(static_cast<float>(std::max(0.0, _data.minLoadingDuration - shown)), [this] {
    // Moved out of _data first, so the callback runs at most once and outlives this view if it
    // replaces it.
    if (const auto completed = std::exchange(_data.onCompleted, {})) completed();
  });
}

}  // namespace qel
