#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/Owner.h"
#include "engine/Scheduler.h"

namespace qel {

/// Loading may go on after a warning.
enum class TaskErrorLevel { Warning = 1, Serious = 2 };

/// Work that may take several frames. It is started once, reports its progress, and ends by finishing or by being
/// aborted; whoever holds it owns it.
class Task : public Owner {
 public:
  struct Listener {
    // `progress` goes from 0 to 1.
    std::function<void(Task&, double progress)> onProgress;
    /// Call recoveryFromError() here to let the work go on. Otherwise the error aborts the whole tree of tasks.
    std::function<void(Task&, const std::string& error, TaskErrorLevel)> onError;
    std::function<void(Task&)> onCompleted;
    std::function<void(Task&)> onAbort;
  };
  void setTaskListener(Listener listener) { _listener = std::move(listener); }

  void start(Scheduler& scheduler);
  void abort();
  void finish();
  bool isRunning() const { return _running; }
  bool isFinished() const { return _finished; }

  void reportProgress(double progress);
  void reportError(const std::string& error, TaskErrorLevel level);
  bool hasError() const { return _hasError; }
  virtual void recoveryFromError() { _hasError = false; }
  /// The tasks that have failed, from the innermost one to this one; empty without an error.
  virtual std::vector<const Task*> traceError() const;

 protected:
  virtual void run() = 0;
  /// Stops the work without calling the listener.
  virtual void breakTask() { _running = false; }
  Scheduler& scheduler() const { return *_scheduler; }

 private:
  Scheduler* _scheduler = nullptr;
  Listener _listener;
  bool _running = false;
  bool _finished = false;
  bool _hasError = false;
};

/// A task made from a function. It is done when the function answers true; otherwise finish() or reportError() come
/// later.
class CustomTask : public Task {
 public:
  explicit CustomTask(std::function<bool(Task&)> work) : _work(std::move(work)) {}

 protected:
  void run() override {
    if (_work(*this)) finish();
  }

 private:
  std::function<bool(Task&)> _work;
};

struct FastRunOptions {
  bool abortOnError = false;
};
/// Starts a task that has no other listener. `ended` gets "" when the task is finished. With abortOnError, an error
/// aborts the task and `ended` gets its text; without it, `ended` is not called after an error. Keep the task until
/// `ended` has returned.
void fastRunTask(Scheduler& scheduler, FastRunOptions options, Task& task,
                 std::function<void(const std::string& error)> ended);

}  // namespace qel
