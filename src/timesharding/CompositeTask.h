#pragma once

#include <memory>
#include <vector>

#include "timesharding/Task.h"

namespace qel {

/// Tasks that run one after another, or side by side. Each frame starts new ones only until the time limit has passed,
/// so the screen goes on moving; the first frame runs inside start(). Progress counts by weight.
///
/// An error of a part counts as its end. When the listener above does not recover from it, everything is aborted.
class CompositeTask : public Task {
 public:
  enum class Order { Sequence, Parallel };
  explicit CompositeTask(Order order, double milliseconds = 0) : _order(order), _limit(milliseconds) {}

  /// For starting parts, each frame; 0 is no limit.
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
  void ended(std::size_t place);
  bool busy() const;

  Order _order;
  double _limit;
  std::vector<Part> _parts;
  std::size_t _next = 0;
  double _reported = -1;
  Task* _failed = nullptr;
  Connection _ticking;
};

}  // namespace qel
