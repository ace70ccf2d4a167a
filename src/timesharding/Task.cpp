/*
 * Moves a task from idle to running and on to its end, and tells the listener about progress,
 * errors and the end. Each callback is copied before it is called, so it may replace the listener
 * while it runs.
 */
#include "timesharding/Task.h"

namespace qel {

void Task::start(Scheduler& scheduler) {
  if (_running) return;
  _scheduler = &scheduler;
  _running = true;
  _finished = _hasError = false;
  run();
}

void Task::finish() {
  if (!_running) return;
  _running = false;
  _finished = true;
  if (const auto completed = _listener.onCompleted) completed(*this);
}

// breakTask() runs first, so with the default one isRunning() is already false when onAbort is
// called, while isFinished() stays false.
void Task::abort() {
  if (!_running) return;
  breakTask();
  if (const auto aborted = _listener.onAbort) aborted(*this);
}

void Task::reportProgress(double progress) {
  if (const auto listener = _listener.onProgress) listener(*this, progress);
}

void Task::reportError(const std::string& error, TaskErrorLevel level) {
  _hasError = true;
  if (const auto listener = _listener.onError) listener(*this, error, level);
}

std::vector<const Task*> Task::traceError() const {
  if (!_hasError) return {};
  return {this};
}

void fastRunTask(Scheduler& scheduler, FastRunOptions options, Task& task,
                 std::function<void(const std::string& error)> ended) {
  Task::Listener listener;
  listener.onCompleted = [ended](Task&) { ended(""); };
  if (options.abortOnError)
    listener.onError = [ended](Task& failed, const std::string& error, TaskErrorLevel) {
      failed.abort();
      ended(error);
    };
  task.setTaskListener(std::move(listener));
  task.start(scheduler);
}

}  // namespace qel
