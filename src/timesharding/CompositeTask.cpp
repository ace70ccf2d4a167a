/*
 * Runs several tasks as one, either one after another or side by side, and reports their weighted
 * progress. run makes a first step and then lets the scheduler repeat it; each step starts parts,
 * sums up progress and finishes once no part is waiting or running. The listeners set in startNext
 * bring the results of the parts back into `_parts`.
 */
#include "timesharding/CompositeTask.h"

#include <algorithm>

namespace qel {

void CompositeTask::addTask(double weight, std::unique_ptr<Task> task) { _parts.push_back({std::move(task), weight}); }

double CompositeTask::calcTotalWeight() const {
  double total = 0;
  for (const Part& part : _parts) total += part.weight;
  return total;
}

void CompositeTask::run() {
  _nextPart = 0;
  // Lies outside the possible sums, so the first step reports even a progress of 0.
  _reportedProgress = -1;
  for (Part& part : _parts) {
    part.progress = 0;
    part.running = false;
  }
  step();
  // The first step may already have finished or aborted everything.
  if (isRunning()) _ticking = scheduler().every(0, [this](float) { step(); });
}

bool CompositeTask::busy() const {
  return std::ranges::any_of(_parts, [](const Part& part) { return part.running; });
}

void CompositeTask::step() {
  if (_order == Order::Sequence && busy()) return;
  const Clock& clock = scheduler().clock();
  const double start = clock.seconds();
  // A part can fail while it starts and abort this task, so isRunning is asked each time.
  while (isRunning() && _nextPart < _parts.size()) {
    startNext();
    if (_order == Order::Sequence && busy()) break;
    // The limit is in milliseconds and is checked after a start, so every step that gets here
    // starts at least one part.
    if (_limit > 0 && (clock.seconds() - start) * 1000 >= _limit) break;
  }
  if (!isRunning()) return;

  double done = 0;
  for (const Part& part : _parts) done += part.progress * part.weight;
  if (done != _reportedProgress) {
    _reportedProgress = done;
    const double total = calcTotalWeight();
    // With weights 1 and 3, the first part complete and the second half done, this gives (1 + 1.5)
    // / 4 = 0.625.
    reportProgress(total > 0 ? std::clamp(done / total, 0.0, 1.0) : 1);
  }
  if (_nextPart < _parts.size() || busy() || !isRunning()) return;
  _ticking.disconnect();
  finish();
}

void CompositeTask::startNext() {
  // Moves on before the start, because the part may end within start.
  const std::size_t place = _nextPart++;
  Part& part = _parts[place];
  part.running = true;
  Listener listener;
  listener.onProgress = [this, place](Task&, double progress) { _parts[place].progress = progress; };
  listener.onCompleted = [this, place](Task&) { onPartEnded(place); };
  // An aborted part counts as ended with full progress, so the others can still finish.
  listener.onAbort = listener.onCompleted;
  listener.onError = [this, place](Task& task, const std::string& error, TaskErrorLevel level) {
    onPartEnded(place);
    // Set before the report, so that traceError can already follow the failed part when listeners
    // hear of it.
    _failed = &task;
    reportError(error, level);
    if (hasError()) abort();
  };
  part.task->setTaskListener(std::move(listener));
  part.task->start(scheduler());
}

void CompositeTask::onPartEnded(std::size_t place) {
  _parts[place].running = false;
  _parts[place].progress = 1;
}

void CompositeTask::recoveryFromError() {
  Task::recoveryFromError();
  if (_failed) std::exchange(_failed, nullptr)->recoveryFromError();
}

// Lists the failed tasks from the innermost outwards, with this one last.
std::vector<const Task*> CompositeTask::traceError() const {
  if (!hasError()) return {};
  std::vector<const Task*> chain;
  if (_failed) chain = _failed->traceError();
  chain.push_back(this);
  return chain;
}

void CompositeTask::breakTask() {
  Task::breakTask();
  _ticking.disconnect();
  // Clears the flag before the abort, so a part can't be aborted twice if its callback leads back
  // here.
  for (Part& part : _parts)
    if (std::exchange(part.running, false)) part.task->abort();
}

}  // namespace qel
