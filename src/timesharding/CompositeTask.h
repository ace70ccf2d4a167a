#pragma once

#include <memory>
#include <vector>

#include "timesharding/Task.h"

namespace qel {

/// Tasks that run one after the other, or side by side. In each frame new tasks are started only until the time limit
/// has passed, so that the screen doesn't freeze. The first of them run inside start(). Progress counts by weight.
///
/// A task that reports an error counts as ended. Everything is aborted unless the listener calls recoveryFromError().
class CompositeTask : public Task {
 public:
  enum class Order { Sequence, Parallel };
  explicit CompositeTask(Order order, double milliseconds = 0) : _order(order), _limit(milliseconds) {}

  /// Milliseconds in each frame for starting tasks; 0 for no limit.
  void setTimeLimitation(double milliseconds) { _limit = milliseconds; }
  void addTask(double weight, std::unique_ptr<Task> task);
  double calcTotalWeight() const;
  void recoveryFromError() override;
  std::vector<const Task*> traceError() const override;

 protected:
  void run() override;
  void breakTask() override;

 private:
  struct Part {
    std::unique_ptr<Task> task;
    double weight;
    double progress = 0;
    bool running = false;
  };
  void step();
  void startNext();
  void onPartEnded(std::size_t place);
  bool busy() const;

  Order _order;
  double _limit;
  std::vector<Part> _parts;
  std::size_t _nextPart = 0;
  double _reportedProgress = -1;
  Task* _failed = nullptr;
  Connection _ticking;
};

}  // namespace qel
